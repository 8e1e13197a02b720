import { computed, inject, provide, type ComputedRef, type InjectionKey } from 'vue'
import type { MediaProject } from '@/blocks/media/sources'

/** What the photos and videos of a form have in common. */
export interface Site {
  /** The record's own `projectId` and `projectName` when the page names none. */
  project?: MediaProject
  /** Why the camera can't take photos at present. */
  cameraRefusal?: () => string
}

const siteKey: InjectionKey<() => Site> = Symbol('site')

/** Tells all fields of a page which site they are about. */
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
