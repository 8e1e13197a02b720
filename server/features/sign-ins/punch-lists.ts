/*
 * Builds the checklist a crew works through, chosen by the kind of work and by whether it arrives
 * or leaves. Conditions that don't hold leave `false` in the argument list, and items drops those
 * before it splits each text into mark and name. The two routes and the seeds share the same
 * builders.
 */
import type { Platform } from '../../machinery/platform'
import type { Fields } from '../../machinery/workflow'

/** The checklists of the sign-ins. An item's first letter is its mark: "√" must be filmed, the others may. */
function items(...lines: (string | false)[]) {
  // "√安全技术交底" becomes imgIcon '1', imgIconName "√" and the name without its mark. Each text must
  // begin with exactly one mark character, or its name loses a letter.
  return lines
    .filter((line) => line !== false)
    .map((line) => ({
      hideTableName: line.slice(1),
      imgIcon: line[0] === '√' ? '1' : '2',
      imgIconName: line[0],
      hideNotes: 1,
      hideRadio: '',
      url: '',
      uploadTime: '',
    }))
}

/**
 * workjobType '2' is the exit and has one item. An entry with workItem '2', workItemType '1' and
 * workMode '1' gets five, three of them marked "√".
 */
export function constructionItems({ workjobType, workItem = '', workItemType, workMode }: Fields) {
  const isSimple = workItemType === '7'
  if (workjobType === '2') return items(isSimple ? '√简单改造作业后检查' : '√作业完成后离场')
  const climbs = ['2', '6', '7', '10', '15'].includes(workItem)
  return items(
    isSimple ? '√简单改造作业前检查' : '√施工总体情况介绍',
    !isSimple && '√安全技术交底',
    climbs && '√个人安全防护措施',
    climbs && '*起重吊装作业安全措施',
    workItem === '1' && '*人工挖孔桩作业安全措施',
    '#临时用电安全措施',
    // Without a signal nobody's face was checked.
    workMode === '2' && '#现场监理到位检查',
    workMode === '2' && '#特种作业人员持证上岗',
  )
}

/**
 * Any typeLevel but '1', even a missing one, adds the safety briefing; only '3' adds personal
 * protection too.
 */
export function maintenanceItems({ workjobType, repairType = '', typeLevel }: Fields) {
  if (workjobType === '2') return items('√作业完成后现场清理')
  return items(
    '√施工总体情况介绍',
    typeLevel !== '1' && '√安全技术交底',
    typeLevel === '3' && '√个人安全防护措施',
    ['3', '4'].includes(repairType) && '※断电割接安全措施',
    '#临时用电安全措施',
  )
}

export default function punchLists(platform: Platform): void {
  platform.on('GET', 'system/punchlist/jsqdlist', ({ fields }) => constructionItems(fields))
  platform.on('GET', 'system/punchlist/whqdlist', ({ fields }) => maintenanceItems(fields))
}
