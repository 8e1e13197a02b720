/*
 * Answers with made-up figures that follow from the request alone: a fixed table scaled by period,
 * and a series computed from the month. The user matters only for reportType.
 */
import { everybody } from '../../blocks/persons/people'
import type { Platform } from '../../machinery/platform'

/** The figures of the dashboard and of the monthly report. */
export default function statistics(platform: Platform): void {
  platform.on('GET', 'system/city/chooseTime', () => ['2026-04', '2026-03', '2026-02', '2026-01'])

  platform.on('GET', 'project/project/mobileReport', ({ userId, fields }) => {
    const party = everybody.find(({ id }) => id === userId)?.party ?? 'operator'
    // The position in this list is the answer: 'operator' is 0, 'construction' 4, and a party not
    // listed gives -1.
    const reportType = ['operator', 'survey', 'design', 'supervision', 'construction'].indexOf(party)
    // A shorter period has seen less.
    const share = [1, 0.6, 0.3, 0.05][Number(fields.tabCur)] ?? 0.6
    // Names follow positions, from count1 to count21. With tabCur 1 the share is 0.6, so 316
    // becomes count2: 190.
    const counts = figures.map((figure, index) => [`count${index + 1}`, Math.round(figure * share)])
    return { reportType, reportMap: { ...Object.fromEntries(counts), ...rates } }
  })

  platform.on('GET', 'project/project/projectReport', ({ fields }) => {
    // "2026-04" gives 4; the first stage is then 12 + 68 % 60 = 20, and results stay within 12 to
    // 71.
    const month = Number(fields.yearMonth.slice(-2))
    return {
      series: ['立项', '地勘', '设计', '施工', '验收', '交维'].map((name, index) => ({
        name,
        data: 12 + ((month * 17 + index * 23) % 60),
      })),
    }
  })
}

/**
 * Inserting a figure would rename all those after it.
 */
const figures = [1284, 316, 872, 9, 641, 598, 583, 561, 2204, 2131, 0, 0, 0, 0, 0, 0, 3650, 3574, 3391, 183]
const rates = {
  count11Str: '96.7%',
  count12Str: '91.2%',
  count13Str: '97.5%',
  count14Str: '99.1%',
  count15Str: '98.4%',
  count16Str: '98.9%',
}
