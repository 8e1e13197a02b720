/*
 * Pins down which captions and pictures each card set yields, comparing them as joined strings so
 * that their order counts as well.
 */
import { expect, test } from 'vitest'
import { cardPictures, cardRows, cardSets } from './card-sets'
import type { PersonKind } from './persons'

const captions = (kind: PersonKind, set: keyof typeof cardSets) => {
  // Rows without a condition stay; the 单位 row of a manager drops out unless the set has `unit`.
  const shown = cardRows(kind, cardSets[set]).filter(({ when }) => !when || when({ id: '1', name: '' }))
  return shown.map(({ label }) => label).join(' ')
}

test('each set of cards has its own captions', () => {
  expect(captions('manager', 'read')).toBe(
    '姓名: 身份证号: 电话: 所属角色: 劳动合同到期时间: 社保文件到期时间:',
  )
  expect(captions('manager', 'shortRole')).toContain('电话: 角色: 劳动')
  expect(captions('manager', 'editable')).toContain('所属角色: 单位: 劳动')
  expect(captions('specialist', 'read')).toContain('电话: 到期时间:')
  expect(captions('specialist', 'completion')).toContain('电话: 保险到期时间:')
  expect(captions('worker', 'read')).toContain('姓名 电话 身份证')
  expect(captions('worker', 'editable')).toContain('姓名 身份证 电话')
  // Correcting turns the name into an input but keeps its caption.
  expect(captions('worker', 'correctable')).toBe(captions('worker', 'editable'))
})

test('documents are lists of pictures, and one picture each on the base line', () => {
  const person = { id: '1', name: '', accidentFile: 'a', laborFileList: ['b', 'c'], certFileList: undefined }
  const links = (set: keyof typeof cardSets) =>
    cardPictures('manager', cardSets[set], person).map((group) => `${group.label} ${group.links.join()}`)
  expect(links('read')).toEqual(['劳动合同 b,c', '社保证明文件 ', '相关证书 '])
  // This set reads `accidentFileList`, which the person lacks, so the 'a' in `accidentFile`
  // doesn't show.
  expect(links('policy')[0]).toBe('保险单 ')
  // Single pictures come from the plain fields: 'a' shows, while the unset `laborFile` becomes ''
  // and is filtered out, whatever `laborFileList` holds.
  expect(links('baseEditable')).toEqual(['保险单 a', '劳动合同 ', '社保证明文件 ', '相关证书 '])
})
