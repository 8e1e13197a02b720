import { shallowRef, watch } from 'vue'
import type { Option } from '@/blocks/forms/fields'
import type { ConstructionUnit } from '@/blocks/pickers/records'
import { latest, request } from '@/common/helper'
import { listOf } from '@/common/util'
import { onShow } from '@/platform/pages'

/** The construction units of a project, to pick from. A list that did not come is asked for when the page shows. */
export function useUnits(projectOf: () => string | undefined): () => Option[] | undefined {
  const units = shallowRef<Option[]>()
  const newest = latest()

  onShow(() => (units.value?.length ? undefined : ask()))
  watch(projectOf, ask)

  async function ask() {
    const projectId = projectOf()
    units.value = undefined
    if (!projectId) return
    const found = await newest(request<ConstructionUnit[]>('project/project/constructlist', { projectId }))
    units.value = listOf(found).map(({ id, deptName }) => ({ value: id, text: deptName }))
  }

  return () => units.value
}
