import {
  equipmentRoom,
  externalMains,
  mastBody,
  mastFoundation,
  powerSupply,
  type Section,
} from './catalogue'

export interface Item {
  /** Letter and number, such as "B11": the record's two fields of the item end in it. */
  id: string
  number: number
  /** How many items its section has. */
  of: number
  discipline: string
  content: string
  standard: string
}

export type Answer = '验收结果' | '内容备注'

/** The checklist of one sub-item of an internal acceptance. */
export interface Checklist {
  /** Takes the completed record. */
  path: string
  items: Item[]
  /** What follows "请输入" when an answer is missing. */
  missing: (item: Item, answer: Answer) => string
  /** Where the page of the result words an item otherwise than the form. */
  inResult?: (item: Item) => Partial<Item>
}

const itemsOf = (sections: Section[]): Item[] =>
  sections.flatMap(({ discipline, items }, place) =>
    items.map(([content, standard], index) => {
      const number = index + 1
      return { id: `${'ABCDEF'[place]}${number}`, number, of: items.length, discipline, content, standard }
    }),
  )

const withoutEnding = (text: string) => text.replace(/[。；]$/, '')

/** Names an item by all of its texts, as far as it has any. */
const byAllTexts: Checklist['missing'] = ({ discipline, content, standard }, answer) =>
  [discipline, content, standard === '无' ? '' : standard, answer]
    .filter(Boolean)
    .map(withoutEnding)
    .join('_')

/** What stands before the name of the answer in the room's messages, where it is no "_". */
const roomJoints: Partial<Record<string, string>> = { A2: ' 的', A3: '的', A4: '的', A5: '的', A6: '的' }

/** By the `innerType` of the meeting. */
export const checklists: Partial<Record<string, Checklist>> = {
  1: {
    path: 'wh/orvex/videoinnerinstall/submit',
    items: itemsOf(mastBody),
    missing: ({ id, discipline, number }, answer) =>
      `${discipline}${id.startsWith('A') ? '的' : ''}${answer}${number}`,
  },
  2: {
    path: 'wh/orvex/videoinnerbasic/submit',
    items: itemsOf(mastFoundation),
    missing: ({ content, standard }, answer) => `${content}_${standard}_${answer}`,
  },
  3: {
    path: 'wh/orvex/videoinnerroom/submit',
    items: itemsOf(equipmentRoom),
    missing({ id, content, standard }, answer) {
      const joint = id === 'A7' && answer === '内容备注' ? '' : (roomJoints[id] ?? '_')
      return `${content}_${standard}${joint}${answer}`
    },
    inResult: ({ id, standard }) => (id === 'A14' ? {} : { standard: `${standard.replace(' ', '。')}。` }),
  },
  4: { path: 'wh/orvex/videoinnerexternal/submit', items: itemsOf(externalMains), missing: byAllTexts },
  5: {
    path: 'wh/orvex/videoinnerpower/submit',
    items: itemsOf(powerSupply),
    missing: byAllTexts,
    inResult: ({ content, standard }) => ({
      content: withoutEnding(content),
      standard: withoutEnding(standard),
    }),
  },
}
