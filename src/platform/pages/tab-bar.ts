import { reactive } from 'vue'

/** The texts on the tabs, by the tab's position from 0; a tab without one has no badge. */
export const tabBadges = reactive<Record<number, string>>({})

/** Puts a short text on a tab, or takes it away with the empty text. */
export function setTabBadge(index: number, text: string): void {
  if (text) tabBadges[index] = text
  else delete tabBadges[index]
}
