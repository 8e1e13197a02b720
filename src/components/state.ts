/** What waits stands out, what runs is blue, what was refused is red, what is finished is quiet. */
export type Tone = 'waiting' | 'running' | 'refused' | 'finished'

/** Where a record stands, in the platform's words. */
export interface State {
  text: string | undefined
  tone: Tone
}

/** Tells who taps a record why it doesn't open. */
export const whyClosed = (state?: string) => `该记录处于“${state || '未知'}”状态，无法打开`

/** Whether this answer is a verdict against something. A sentence that merely holds one is none. */
export function isFailure(answer: string, question = ''): boolean {
  if (answer === '否') return /相符|一致|同意|意外险/.test(question)
  if (answer === '是') return /存在问题|频繁整改/.test(question)
  return /^.{0,4}([不未](合格|合理|通过|同意|相符|符合)|驳回)$/.test(answer)
}

/** For states whose codes only the platform knows. What isn't understood waits: it may be somebody's turn. */
export function toneOfWords(words?: string | null): Tone {
  const said = words ?? ''
  if (isFailure(said) || /退回|超时/.test(said)) return 'refused'
  if (/(流程|进行)中$/.test(said)) return 'running'
  return /已|完成|结束|通过/.test(said) && !/待|未|中$/.test(said) ? 'finished' : 'waiting'
}
