import { ref, watch } from 'vue'
import { openTaskList, type Task } from '@/blocks/workflow/task'
import { needed } from '@/common/checks'
import { same } from '@/common/util'
import { itemsToAnswer, itemsToRead, punchListChecks, storedList } from '@/features/sign-ins/checklist'
import type { Questions } from '@/features/sign-ins/line'
import { askConstructionList, signerFields } from '@/features/sign-ins/lines/construction'
import { askMaintenanceList } from '@/features/sign-ins/lines/maintenance'
import { usePlannedLevels } from '@/features/sign-ins/planned-levels'
import { usePunchList, type AskList } from '@/features/sign-ins/punch-list'
import { useRange, withinRange } from '@/features/sign-ins/range'
import * as rows from '@/features/sign-ins/rows'
import { isOnline, isRepair, isRetyped, type SignIn } from '@/features/sign-ins/sign-in'
import { riskLevelField } from '@/features/sign-ins/type-fields'
import { isWithSigner, lastOpinion, nextOpinion, type TaskLine } from './sign-in-task'

export const constructionTask: TaskLine = {
  detail: 'js/scene/signin/detail',
  backTo: 'pages/task/projecttasklist',
  useSigner: useConstructionSigner,
  handsIn: ['workItem', 'workItemType'],
  managerFields: [
    ...rows.siteRows,
    ...rows.typeRows,
    rows.row('二级类型', 'workItemName'),
    rows.row('三级类型', 'workItemTypeName', ({ workItemTypeName }) => workItemTypeName),
    rows.modeRow,
    rows.contentRow,
    rows.legends.construction,
    itemsToRead,
    ...nextOpinion,
  ],
  confirms: true,
  after: openTaskList,
}

/** Who returns to the type and mode that the record came with gets its own list back, if there was one. */
const orStored =
  (ask: AskList): AskList =>
  async (signIn) => {
    const stored = storedList(signIn)
    return isRetyped(signIn) || stored.missing ? ask(signIn) : stored
  }

function useConstructionSigner(task: Task<SignIn>): Questions {
  const list = usePunchList(task, isWithSigner, (signIn) =>
    (isRepair(signIn) ? askConstructionList : orStored(askConstructionList))(signIn),
  )
  const levels = usePlannedLevels(task, list.renew, (signIn) => isWithSigner(signIn) && !isRepair(signIn))
  /** Whether the signer has chosen the mode here. */
  const isChosenHere = ref(false)
  /** Nobody knows any more where something was signed that came without a place. Who goes online signs it anew. */
  const isSignedAnew = (signIn: SignIn) =>
    isWithSigner(signIn) && isChosenHere.value && isOnline(signIn) && !Number(signIn.sheet.stored.latitude)
  // What was signed online has been measured on site.
  const range = useRange(task, { here: isSignedAnew, measured: isSignedAnew, unmeasured: true })

  // The draft may bring back an online mode that nobody has measured.
  watch(
    () => task.record,
    (signIn) => signIn && takeMode(signIn, !same(signIn.workMode, signIn.sheet.stored.workMode)),
  )

  function takeMode(signIn: SignIn, isChosen: boolean) {
    isChosenHere.value = isChosen
    if (!isSignedAnew(signIn)) task.preset(takeBackSigning)
    if (isChosen && isOnline(signIn)) void range.measure(signIn)
  }

  function changeMode(signIn: SignIn) {
    takeMode(signIn, true)
    return list.renew(signIn)
  }

  return {
    fields: [...signerFields(levels.fields, changeMode, list.notice), ...lastOpinion],
    checks: [...levels.checks, ...punchListChecks(), withinRange(range.isInside, range.measureAgain)],
  }
}

/** The time and the place are again those with which the sign-in came. */
function takeBackSigning(signIn: SignIn): void {
  const { collectTime, address, latitude, longitude } = signIn.sheet.stored
  Object.assign(signIn, { collectTime, address, latitude, longitude })
}

export const maintenanceTask: TaskLine = {
  detail: 'wh/scene/signin/detail',
  useSigner(task) {
    const list = usePunchList(task, isWithSigner, orStored(askMaintenanceList))
    return {
      fields: [
        ...rows.siteFields(),
        ...rows.repairFields(riskLevelField(list.renew)),
        rows.contentField(),
        rows.legends.maintenance,
        list.notice,
        itemsToAnswer(),
        ...lastOpinion,
      ],
      checks: [needed('safetyriskType', '请选择风险等级！'), ...punchListChecks()],
    }
  },
  handsIn: ['buildType', 'repairType', 'safetyriskType'],
  managerFields: [
    ...rows.siteRows,
    ...rows.typeRows,
    ...rows.repairRows,
    rows.contentRow,
    rows.legends.maintenance,
    itemsToRead,
    ...nextOpinion,
  ],
}
