import { workers } from '../../blocks/persons/directory'
import { cities } from '../../blocks/persons/people'
import { numberedPageOf, refuse, type Platform } from '../../machinery/platform'
import { timeText } from '../../machinery/time'
import type { Fields } from '../../machinery/workflow'

/** The faces that the platform knows; the phone adds to them. */
export const knownFaces = (): Fields[] =>
  workers.slice(0, 14).map(({ id, name, card }, place) => ({
    id,
    uname: name,
    cardNum: card,
    cityName: cities[0].name,
    areaName: cities[3 + (place % 2)].name,
    createTime: `2026-04-${28 - place} 08:${15 + place}:00`,
    faceTypeName: '实名登记',
  }))

export default function faceLibrary(platform: Platform): void {
  const entries = platform.state(knownFaces)

  platform.on('GET', 'system/addvzface/list', ({ fields, origin }) => {
    const found = entries.filter(({ uname, cardNum }) => `${uname} ${cardNum}`.includes(fields.searchWords))
    return numberedPageOf(
      found.map((entry) => ({ cardFile: `${origin}/static/avatar.png`, ...entry })),
      fields,
    )
  })

  platform.on('GET', 'system/city/searchCity', () => cities.filter(({ parentId }) => parentId === '-1'))

  platform.on('POST', 'system/addvzface/submit', ({ body }) => {
    const { card, ...entry } = body as Fields
    if (!entry.uname || !card || !entry.cardFile) refuse('人员信息不完整')
    const known = { id: platform.newId(), cardNum: card, createTime: timeText(), faceTypeName: '手机采集' }
    entries.unshift({ ...entry, ...known })
    return true
  })
}
