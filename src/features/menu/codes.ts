import { shallowRef, type ShallowRef } from 'vue'
import { request } from '@/common/helper'
import { isOffline } from '@/common/session'
import { onShow } from '@/platform/pages'

/** What a user may do, as the platform's menu says. */
export interface Menu {
  /** The functions, by their codes. */
  codes: string[]
  /** The sections that they belong to. */
  groups: string[]
}

interface MenuEntry {
  code: string
  path?: string
}

export const noMenu: Menu = { codes: [], groups: [] }

/** The user's menu, which is empty until it has arrived; after a failure it is asked for on the page's next show. */
export function useMenu(): ShallowRef<Menu> {
  const menu = shallowRef(noMenu)
  onShow(async () => {
    if (menu.value === noMenu) menu.value = menuOf(await requestMenu())
  })
  return menu
}

async function requestMenu(): Promise<MenuEntry[]> {
  // Who works without a connection isn't kept waiting for the answer.
  const path = 'blade-system/appmenu/buttons'
  return (await request<MenuEntry[] | null>(path, {}, 'GET', !isOffline())) ?? []
}

export function menuOf(entries: MenuEntry[]): Menu {
  return { codes: entries.map(({ code }) => code), groups: entries.map(({ path }) => groupOf(path ?? '')) }
}

/** The part of a menu path before its second "/". */
function groupOf(path: string): string {
  const [first, second, ...rest] = path.split('/')
  return rest.length ? first + second : ''
}
