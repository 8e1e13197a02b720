import { ref, shallowRef, type Ref } from 'vue'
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
export function useMenu(): { menu: Ref<Menu>; failed: Ref<boolean> } {
  const menu = shallowRef(noMenu)
  const failed = ref(false)
  onShow(() => (menu.value === noMenu ? getBanners() : undefined))

  async function getBanners() {
    failed.value = false
    try {
      // Who works without a connection isn't kept waiting for the answer.
      const entries = await request<MenuEntry[] | null>(
        'blade-system/appmenu/buttons',
        {},
        'GET',
        !isOffline(),
      )
      if (Array.isArray(entries)) menu.value = menuOf(entries)
    } finally {
      failed.value = menu.value === noMenu
    }
  }

  return { menu, failed }
}

export const showMenu = (menu: Menu, code: string) => menu.codes.includes(code)
export const showMenuTitle = (menu: Menu, group: string) => menu.groups.includes(group)

export function menuOf(entries: MenuEntry[]): Menu {
  const given = entries.filter(Boolean)
  return { codes: given.map(({ code }) => code), groups: given.map(({ path }) => groupOf(String(path))) }
}

/** The part of a menu path before its second "/". */
function groupOf(path: string): string {
  const [first, second, ...rest] = path.split('/')
  return rest.length ? first + second : ''
}
