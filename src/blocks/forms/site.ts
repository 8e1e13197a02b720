import { computed, inject, provide, type ComputedRef, type InjectionKey } from 'vue'
import type { MediaProject } from '@/blocks/media/sources'
import type { Position } from '@/blocks/position'

/** What the photos and videos of a form are marked with. */
export interface Site {
  /** The record's own `projectId` and `projectName` when the page names none. */
  project?: MediaProject
  position?: Pick<Position, 'latitude' | 'longitude'>
}

const siteKey: InjectionKey<() => Site> = Symbol('site')

/** Tells all fields of a page where they are filled in: `provideSite(() => ({ position }))`. */
export const provideSite = (site: () => Site) => provide(siteKey, site)

export function useSite(record: () => { projectId?: unknown; projectName?: unknown }): ComputedRef<Site> {
  const site = inject(siteKey, undefined)
  return computed(() => {
    const { projectId, projectName } = record()
    return { project: { id: String(projectId ?? ''), name: String(projectName ?? '') }, ...site?.() }
  })
}

/** Rows belong to the project of their record. */
export function provideSiteOf(record: Parameters<typeof useSite>[0]): void {
  const site = useSite(record)
  provideSite(() => site.value)
}
