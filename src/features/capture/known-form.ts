import { reactive } from 'vue'

/** A form that the app fills in as far as it can, and its user corrects. */
export function useKnownForm<Form extends object>(blank: Form) {
  const form = reactive({ ...blank }) as Form
  /** What the app has written. Where the form says something else, its user has typed that. */
  const known = { ...blank }

  /** Takes what the app has found out. What was typed stands. */
  function learn(news: Partial<Form>): void {
    const untyped = Object.entries(news).filter(([name]) => {
      const shown = form[name as keyof Form]
      return !shown || shown === known[name as keyof Form]
    })
    Object.assign(form, Object.fromEntries(untyped))
    Object.assign(known, news)
  }

  /** Takes what its user has asked for, in the place of what was typed. */
  function take(news: Partial<Form>): void {
    Object.assign(form, news)
    Object.assign(known, news)
  }

  return { form, known, learn, take }
}
