/** A button at the bottom of a page. */
export interface Action<R> {
  text: string
  run: (record: R) => unknown
}
