/**
 * A photo or video that has no link yet stands in its field as a mark in the link's place: `https://…/a.jpg,capture:17…`.
 * So it is kept, counted, moved and removed like any other. Marks are the phone's own: no request carries one.
 */
const prefix = 'capture:'
const mark = `${prefix}[\\w-]{36}`

export const markOf = ({ id }: { id: string }) => prefix + id
export const idOf = (mark: string) => mark.slice(prefix.length)
export const isMark = (link: string) => link.startsWith(prefix)

export const marksIn = (text: string): string[] => text.match(new RegExp(mark, 'g')) ?? []

export const withoutMarks = (text: string): string =>
  text.replace(new RegExp(`${mark},`, 'g'), '').replace(new RegExp(`,?${mark}`, 'g'), '')

const settled = new Set<string>()

/** The platform has taken this text, or its user has deleted it: what it names no longer waits for anything. */
export function settle(text: string): void {
  for (const part of text.match(/[^"\\,]+/g) ?? []) if (/[/:]/.test(part)) settled.add(part)
}

export const isSettled = (linkOrMark: string) => settled.has(linkOrMark)

/** Changes each text of a record that holds a mark. */
export function editMarked(record: object, edit: (text: string) => string): void {
  for (const [name, value] of Object.entries(record) as [keyof typeof record, unknown][]) {
    if (typeof value === 'object' && value) editMarked(value, edit)
    else if (typeof value === 'string' && marksIn(value).length) record[name] = edit(value) as never
  }
}
