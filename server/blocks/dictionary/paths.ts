import type { Platform } from '../../machinery/platform'
import { dictionaries } from './dictionaries'

/** The platform's classifications by their code, whole or the entries below one entry. */
export default function dictionary(platform: Platform): void {
  platform.on('GET', 'blade-system/dict/dictionary', ({ fields }) => dictionaries[fields.code] ?? [])

  platform.on('GET', 'blade-system/dict/dictionaryAndP', ({ fields }) =>
    (dictionaries[fields.code] ?? []).filter(({ parentId }) => parentId === fields.parentId),
  )
}
