import { same } from '@/common/util'
import { isEntry, isOneOf, type CheckItem, type SignInRecord } from '../sign-in'

/** The base line's own checklists. The type of the work decides which of their items show, and which are needed. */

const before = [
  '施工总体情况介绍',
  '安全围栏及警示标志',
  '安全技术交底',
  '人工挖孔桩作业安全措施',
  '起重吊装作业安全措施',
  '涉电作业安全措施',
  '临时用电安全措施',
  '现场监理到位检查',
  '专职安全员到位检查',
  '个人安全防护措施',
  '现场作业人员-特种人员持证情况',
  '现场材料堆放/建筑垃圾清理',
  '简单改造作业前检查',
]
const after = ['简单改造作业后检查', '作业完成后离场']

export const builtInItems = (signIn: SignInRecord): CheckItem[] =>
  (isEntry(signIn) ? before : after).map((hideTableName) => ({
    hideTableName,
    remark: '',
    hideRadio: '',
    hideNotes: 1,
    uploadTime: '',
    url: '',
  }))

/** Project type, build mode, second level and third level, where "*" stands for any; the first row that fits counts. */
type Table = [types: string, positions: number[]][]

const bySecondLevel: Table = [
  ['1,5 1 1', [0, 1, 2, 3, 6, 7, 8, 9, 10, 11]],
  ['1,5 1 2', [0, 1, 2, 4, 6, 7, 8, 9, 10, 11]],
  ['1,5 1 3', [0, 1, 2, 6, 9, 10, 11]],
  ['1,5 1 4', [0, 2, 6, 9, 10]],
  ['1 2 5', [0, 2, 6, 9, 10, 12]],
  ['1,5 2 6', [0, 1, 2, 7, 8, 9, 10]],
  ['1 2 7', [0, 1, 2, 4, 5, 6, 7, 8, 9, 10, 11]],
  ['1 2 8', [0, 2, 6, 10, 12]],
  ['1 2 9', [0, 2, 5, 9, 10]],
  ['2 * 10', [0, 1, 2, 6, 7, 8, 9, 10]],
  ['2 * 11', [0, 2, 6, 10]],
  ['3', [0, 1, 2, 6, 9, 10]],
  ['4 * 12', [0, 2, 7, 9]],
  ['4 * 13,14', [0, 1, 2, 6, 7, 8, 9, 10]],
  ['5 2 15', [0, 1, 2, 5, 6, 7, 8, 9, 10]],
  ['5 2 8', [0, 2, 5, 6, 10]],
]

const byThirdLevel: Table = [
  ['* * 1 1', [0, 1, 2, 3, 6, 7, 8, 9, 10, 11]],
  ['* * 1 2', [0, 1, 2, 6, 7, 8, 9, 10, 11]],
  ['* * 2', [0, 1, 2, 4, 6, 7, 8, 9, 10, 11]],
  ['* * 4 3', [0, 2, 6, 9, 10]],
  ['* * 4', [0, 2, 6, 9]],
  ['1 * 5,8 7', [12]],
  ['1 * 5 8', [0, 2, 6, 9, 10]],
  ['1 * 8 8', [0, 2, 5, 9, 10]],
  ['1 * 8', [0, 2, 6, 10, 12]],
]

function lookUp(table: Table, { constructionType, buildType, workItem, workItemType }: SignInRecord) {
  const codes = [constructionType, buildType, workItem, workItemType]
  const fits = (keys: string, place: number) => keys === '*' || isOneOf(codes[place], ...keys.split(','))
  return table.find(([types]) => types.split(' ').every(fits))?.[1]
}

const hasSimpleType = ({ workItemType }: SignInRecord) => same(workItemType, 7)
const afterWork = (signIn: SignInRecord) => [hasSimpleType(signIn) ? 0 : 1]

/** The positions of the items that show; undefined for types that change nothing. */
export function shownPositions(signIn: SignInRecord): number[] | undefined {
  if (!isEntry(signIn)) return afterWork(signIn)
  return (signIn.workItemType ? lookUp(byThirdLevel, signIn) : undefined) ?? lookUp(bySecondLevel, signIn)
}

/** The positions of the items that need a verdict and a video, in the order in which they are asked for. */
export function neededPositions(signIn: SignInRecord): number[] {
  if (!isEntry(signIn)) return afterWork(signIn)
  const item = (...keys: number[]) => isOneOf(signIn.workItem, ...keys)
  const third = (key: number) => same(signIn.workItemType, key)
  const simple = hasSimpleType(signIn)
  const needs: [position: number, needed: boolean][] = [
    [0, !simple],
    [2, !simple],
    [1, (item(1, 2) && third(1)) || item(7, 10)],
    [5, item(7, 9, 15) || (item(8) && !simple)],
    [7, item(2, 7, 10)],
    [8, item(2, 7, 10)],
    [
      9,
      item(1, 2, 3, 4, 6, 7, 9, 10, 12, 13, 14, 15) ||
        (item(5) && third(8)) ||
        same(signIn.constructionType, 3),
    ],
    [10, item(2, 7, 10) || (item(4) && third(3))],
    [11, item(1, 2, 3, 7)],
    [12, simple],
  ]
  return needs.filter(([, needed]) => needed).map(([position]) => position)
}
