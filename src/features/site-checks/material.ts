/*
 * Describes the inspection of delivered material as one `CheckKind`: its form, its checks and what
 * is sent. The verdict in each row's `qualityFlag` drives the rest. A single 2 makes `hasFailed`
 * true, which asks for a reason in that row, brings in the specialist and turns the submission's
 * flag to `fail`. `toSubmit` adds tallies of the verdicts, and the finished view later decides
 * from `nopassNum` what it shows.
 */
import { answers, choice, given, photos, pick, rows, text, type Field } from '@/blocks/forms/fields'
import { specialistChosen } from '@/blocks/workflow/specialist'
import { check, eachRow, needed, needing, type Check } from '@/common/checks'
import { listOf, same } from '@/common/util'
import {
  anyPhotos,
  buildType,
  countOf,
  header,
  isEscalated,
  opinion,
  escalation,
  unitsOf,
  type CheckKind,
  type SiteCheck,
} from './site-check'

export interface Material {
  name: string
  constId: number | string
  /** The platform fills it in. */
  constName?: string
  /** The unit of measure, and how many of them. */
  unitName: string
  unitNum: number | string
  /** 1 passed, 2 failed. */
  qualityFlag: number | string
  reason?: string
  imgPath: string
}

export interface MaterialCheck extends SiteCheck {
  materialDetailList: Material[]
  safeUserName?: string
}

const materialsOf = ({ materialDetailList }: MaterialCheck) => listOf(materialDetailList)
const rowsOf = (record: MaterialCheck) => ({ materialDetailList: materialsOf(record) })
/**
 * Verdicts 1, 2 and 2 give 1 for answer 1 and 2 for answer 2; a row without a verdict is in
 * neither tally.
 */
const count = (record: MaterialCheck, answer: 1 | 2) => countOf(materialsOf(record), 'qualityFlag', answer)
const hasFailed = (record: MaterialCheck) => count(record, 2) > 0
const isFaulty = ({ qualityFlag }: Material) => same(qualityFlag, 2)

/**
 * A row starts as passed, with the first unit on the record. Without units `constId` is empty, and
 * the row check asks for it.
 */
function newMaterial(record: MaterialCheck): Material {
  const constId = unitsOf(record)[0]?.value ?? ''
  return { name: '', constId, unitName: '', unitNum: '', qualityFlag: '1', imgPath: '' }
}

const caption = (_: Material, number: number) => `第${number}行材料`
/**
 * Form and finished view share this order and differ only in the two arguments: how the unit is
 * shown, and whether a reason follows the verdict.
 */
const fieldsWith = (unit: Field<Material>, reason: Field<Material>[]): Field<Material>[] => [
  text('材料名称', 'name', { hint: '请输入材料名称' }),
  unit,
  text('计量单位', 'unitName', { hint: '请输入计量单位' }),
  text('数量', 'unitNum', { hint: '请输入数量', keyboard: 'decimal' }),
  choice('是否合格', 'qualityFlag', answers([1, '合格'], [2, '不合格'])),
  ...reason,
  photos('材料照片', 'imgPath', { media: anyPhotos }),
]

const rowChecks = (_: Material, number: number): Check<Material>[] => [
  needed('name', `请输入第${number}行材料名称`),
  needed('constId', `请选择第${number}行施工单位`),
  needed('unitName', `请输入第${number}行计量单位`),
  needing(
    ['unitNum'],
    check(({ unitNum }) => !unitNum, `请输入第${number}行数量`, { at: 'unitNum' }),
  ),
  needed('qualityFlag', `请选择第${number}行是否合格`),
  needed('reason', `请输入第${number}行不合格原因`, isFaulty),
  needed('imgPath', `请选择第${number}行照片`),
]

export const material: CheckKind<MaterialCheck> = {
  title: '材料到场检验',
  api: 'blade-desk/process/materialreport/',
  backTo: 'pages/task/projecttasklist',
  prepare(record) {
    // Only an empty list gets a row, so saved rows are left alone.
    if (!materialsOf(record).length) record.materialDetailList = [newMaterial(record)]
  },
  fields: [
    ...header(buildType),
    rows<MaterialCheck, Material>('materialDetailList', {
      caption,
      // Built per record, because the units to pick from come with it.
      fields: (record) =>
        fieldsWith(pick('施工单位', 'constId', unitsOf(record)), [
          text('不合格原因', 'reason', { hint: '请输入不合格原因', when: isFaulty }),
        ]),
      add: { text: '添加材料', row: newMaterial },
      // Even the last row can go, hence the check for an empty list on submission.
      removable: () => true,
    }),
    escalation(hasFailed),
    opinion(isEscalated),
  ],
  checks: [
    check((record) => !materialsOf(record).length, '请添加检查材料详情表', { at: 'materialDetailList' }),
    eachRow(materialsOf, rowChecks),
    specialistChosen(hasFailed),
  ],
  hasFailed,
  toSave: rowsOf,
  toSubmit: (record) => ({ ...rowsOf(record), passNum: count(record, 1), nopassNum: count(record, 2) }),
  saves: () => true,
}

/**
 * A missing count becomes NaN, which is not above 0, so specialist and opinion stay hidden.
 */
const wasEscalated = ({ nopassNum }: MaterialCheck) => Number(nopassNum) > 0

export const finishedFields: Field<MaterialCheck>[] = [
  ...header(buildType),
  rows<MaterialCheck, Material>('materialDetailList', {
    caption,
    fields: fieldsWith(given('施工单位', 'constName'), []),
  }),
  given('安全质量管理专员', 'safeUserName', { when: wasEscalated }),
  opinion(wasEscalated),
]
