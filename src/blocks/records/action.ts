/** What a button does: it sends or agrees; it refuses, ends or deletes; it leaves or keeps. */
export type Deed = 'send' | 'refuse' | 'keep'

/** How the button that does it looks: solid blue, a red frame, a grey one. */
export const looks = {
  send: { type: 'primary' },
  refuse: { type: 'danger', plain: true },
  keep: {},
} as const

/** A button at the bottom of a page. */
export interface Action<R> {
  text: string
  deed: Deed
  run: (record: R) => unknown
}
