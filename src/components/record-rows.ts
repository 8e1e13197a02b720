/** One line of a record as it is read: its caption and where its value comes from. */
export interface RecordRow<T> {
  label: string
  /** The field that is shown, or a function that makes the text from the record. */
  value?: (keyof T & string) | ((record: T) => unknown)
  /** The line stands only for records that this is true of. */
  when?: (record: T) => unknown
  /** Stands in pale letters where there is no value. */
  hint?: string
  /** A caption over the lines that follow it. */
  heading?: boolean
  /** A long text, which stands below its caption. */
  below?: boolean
}

export function shownRows<T>(record: T, rows: RecordRow<T>[]): (RecordRow<T> & { text: string })[] {
  return rows
    .filter(({ when }) => !when || when(record))
    .map((row) => ({ ...row, text: String(valueOf(record, row) ?? '') }))
}

function valueOf<T>(record: T, { value }: RecordRow<T>): unknown {
  return typeof value === 'function' ? value(record) : value && record[value]
}
