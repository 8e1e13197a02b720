/*
 * Flattens a completion meeting and its nested check record into one `Completion`, and chooses the
 * fields that display it. The object that `summaryOf` returns is what `summaryFields` takes, and
 * its contents decide which lines appear.
 */
import type { Field } from '@/blocks/forms/fields'
import { listOf } from '@/common/util'
import type { Acceptance } from '@/features/acceptances/acceptance'
import type { CheckItem, Completion, SubItem } from '@/features/completion-acceptance/completion'
import { meetingLines, peopleLines, project } from '@/features/acceptances/fields'
import { examinedItems } from '@/features/completion-acceptance/fields'
import { problemFields } from '@/features/acceptances/problems'

/** A meeting that accepted the completion of the project, with its record. */
export interface CompletionMeeting extends Acceptance {
  videoAcceptCheckVO?: Acceptance & { innerTableList?: SubItem[]; hideTableList?: CheckItem[] }
}

export function summaryOf(
  { videoAcceptCheckVO: result, ...meeting }: CompletionMeeting,
  { projectName }: Acceptance,
): Completion {
  // The order matters: values after the spread replace those of the meeting, so opinion and
  // problems come from the check record and become undefined without one.
  return {
    ...meeting,
    projectName,
    vidoeOption: result?.vidoeOption,
    problems: result?.problems,
    problemsList: listOf(result?.evMap?.problemsList),
    subItems: { items: listOf(result?.innerTableList) },
    checklist: { items: listOf(result?.hideTableList) },
  }
}

export function summaryFields(summary: Completion): Field<Completion>[] {
  // The opinion stays in the list even when nobody joined, while people and content are dropped
  // together.
  const [people, content, opinion] = peopleLines('：')
  return [
    project,
    ...meetingLines,
    ...examinedItems(summary),
    ...(summary.joinUsersName ? [people, content] : []),
    opinion,
    ...(summary.problems ? problemFields : []),
  ]
}
