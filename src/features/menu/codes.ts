import { request } from '@/common/helper'

/** What a user may do, as the platform's menu says. */
export interface Menu {
  /** The functions, by their codes. */
  codes: string[]
  /** The sections that they belong to. */
  groups: string[]
}

export const noMenu: Menu = { codes: [], groups: [] }

interface MenuEntry {
  code: string
  path?: string
}

export async function requestMenu(loading = true): Promise<Menu> {
  const entries = await request<MenuEntry[] | null>('blade-system/appmenu/buttons', {}, 'GET', loading)
  return Array.isArray(entries) ? menuOf(entries) : noMenu
}

export function menuOf(entries: MenuEntry[]): Menu {
  return { codes: entries.map(({ code }) => code), groups: entries.map(({ path }) => groupOf(path ?? '')) }
}

/** The part of a menu path before its second "/". */
function groupOf(path: string): string {
  const [first, second, ...rest] = path.split('/')
  return rest.length ? first + second : ''
}
