import { expect, test } from 'vitest'
import { faceResultOf, markVerified, type FacePerson } from './persons'

const crew = (): FacePerson[] => [
  { uname: '李强', ucard: '51', Aistatus: 0 },
  { uname: '李强', ucard: '51', Aistatus: 0 },
  { uname: '王磊', ucard: '', Aistatus: 0 },
]

test.each([
  ['51,93.6', [1, 1, 0]],
  ['51', [1, 1, 0]],
  ['5,93.6', [0, 0, 0]],
  [',93.6', [0, 0, 0]],
  ['', [0, 0, 0]],
])('the answer "%s" verifies %j', (answer, marks) => {
  const persons = crew()
  expect(markVerified(persons, answer)).toBe(marks.includes(1))
  expect(persons.map(({ Aistatus }) => Aistatus)).toEqual(marks)
})

test('nobody is not everybody', () => {
  expect(faceResultOf([]).faceResults).toBe(3)
  expect(faceResultOf([{ uname: '李强', Aistatus: '1' }]).faceResults).toBe(1)
})
