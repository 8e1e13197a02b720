import { intact, readChecklist, writeChecklist, type Checklist } from '@/blocks/forms/checklist'
import { isOffered } from '@/blocks/forms/judging'
import { answers, checkItems, choice, video, type Field } from '@/blocks/forms/fields'
import { check, eachRow, needed, needing, onlyIf, type Check } from '@/common/checks'
import { same } from '@/common/util'
import { isEntry, isExit, type CheckItem, type SignIn, type SignInRecord } from './sign-in'

/** The check items of a sign-in: one verdict and one video for each. */

/** Which list a record has where it has stored none. */
export type Lacking = (signIn: SignInRecord) => CheckItem[]
/** Which items a page draws. */
export type Shows = (item: CheckItem, signIn: SignIn) => boolean

export const isShown = ({ hideNotes }: CheckItem) => !same(hideNotes, 2)

/** The list that a record has stored for its work type. */
export function storedList(signIn: SignInRecord, lacking?: Lacking): Checklist<CheckItem> {
  const stored = readChecklist<CheckItem>(isEntry(signIn) ? signIn.path : signIn.pathTwo, ['hideTableName'])
  return lacking && !stored.damaged && !stored.items.length ? { items: lacking(signIn) } : stored
}

export const itemsOf = ({ sheet }: SignIn): CheckItem[] =>
  sheet.checklist?.items.map((name) => sheet.items[name]) ?? []

export function giveSheet(signIn: SignIn, list?: Checklist<CheckItem>): void {
  signIn.sheet = { items: {}, outdated: false, stored: { ...signIn } }
  if (list && !list.missing) takeList(signIn, list)
}

/** Puts another list in the place of the present one. Nobody films twice: an item of a known name keeps its answer. */
export function takeList({ sheet }: SignIn, { items, damaged }: Checklist<CheckItem>): void {
  const names = items.map((item, place) => {
    const namesakes = items
      .slice(0, place)
      .filter(({ hideTableName }) => hideTableName === item.hideTableName)
    const name = `${item.hideTableName}#${namesakes.length}`
    const { hideRadio, url, uploadTime } = sheet.items[name] ?? item
    sheet.items[name] = { ...item, hideRadio, url, uploadTime }
    return name
  })
  Object.assign(sheet, { checklist: { items: names, damaged }, outdated: false })
}

/** Both lists as they are sent; `other` gives the one of the work type that the record has not. */
export function listTexts(signIn: SignIn, other: (turned: SignInRecord) => Checklist<CheckItem>) {
  const own = writeChecklist({ ...signIn.sheet.checklist, items: itemsOf(signIn) })
  const rest = writeChecklist(other({ ...signIn, workType: isEntry(signIn) ? '2' : '1' }))
  return isEntry(signIn) ? { path: own, pathTwo: rest } : { path: rest, pathTwo: own }
}

const cards = (fields: Field<CheckItem>[], shows: Shows) =>
  checkItems<SignIn, CheckItem>(itemsOf, {
    when: (signIn) => isEntry(signIn) || isExit(signIn),
    caption: ({ hideTableName }) => hideTableName,
    sign: ({ imgIconName }) => imgIconName,
    fields,
    shows,
  })

const verdicts = answers('合格', '不合格')
const isJudged = ({ hideRadio }: CheckItem) => isOffered(hideRadio, verdicts)
const verdict = choice<CheckItem>('是否合格：', 'hideRadio', verdicts, { clearable: true })
const evidence = video<CheckItem>('', 'url', {
  time: 'uploadTime',
  media: ({ hideTableName }) => ({ subject: hideTableName }),
})

export const itemsToAnswer = (shows: Shows = isShown) => cards([verdict, evidence], shows)

export const itemsToRead = cards(
  [verdict, { ...evidence, when: ({ url }: CheckItem) => url }].map((field) => ({
    ...field,
    editable: () => false,
  })),
  isShown,
)

type Wording = (item: CheckItem) => string
const judged = (text: Wording) =>
  needing(
    ['hideRadio'],
    check<CheckItem>((item) => !isJudged(item), text, { at: 'hideRadio' }),
  )
const filmed = (text: Wording) =>
  needing(
    ['url'],
    check<CheckItem>(({ url }) => !url, text, { at: 'url' }),
  )
const complete = (text: Wording) => onlyIf<CheckItem>(() => true, [judged(text), filmed(text)])

export const mustBeAnswered = complete(({ hideTableName }) => `请上传${hideTableName}检查相关内容包括视频`)

const choose = ({ hideTableName }: CheckItem) => `请选择${hideTableName}检查相关内容包括视频!`
export const verdictNeedsVideo = onlyIf(isJudged, [filmed(choose)])

/** An item that nobody sees is not asked for. */
export const eachItem = (itemCheck: Check<CheckItem>, shows: Shows = isShown) =>
  eachRow(
    (signIn: SignIn) => itemsOf(signIn).filter((item) => shows(item, signIn)),
    () => [itemCheck],
  )

/** Nobody hands in or approves what can't be read. */
export const listIntact: Check<SignIn> = intact(({ sheet }) => (sheet.outdated ? undefined : sheet.checklist))

/** What every line asks before it looks at single items. */
export const contentChecks: Check<SignIn>[] = [
  needed('workContent', '请输入施工具体内容', isEntry),
  listIntact,
]

/** The checks of a list that the platform has made: it marks what it needs before the work, and needs all after it. */
export const punchListChecks = (shows: Shows = isShown): Check<SignIn>[] => [
  ...contentChecks,
  onlyIf(isEntry, [
    eachItem(
      onlyIf(({ imgIcon }) => same(imgIcon, 1), [mustBeAnswered]),
      shows,
    ),
    eachItem(verdictNeedsVideo, shows),
  ]),
  onlyIf((signIn) => !isEntry(signIn), [eachItem(complete(choose), shows)]),
]
