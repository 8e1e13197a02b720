/*
 * Checks that the first opinion in list order other than "0" decides the message, whether it is
 * missing or "1", and that just one silent entry under the asker's own name is left out.
 */
import { expect, test } from 'vitest'
import { objectionOf, othersOf } from './agreement'

const silent = (name: string) => `当前会议,${name}没有填写会议意见，无法结束会议，请联系${name}填写会议意见！`
const against = (name: string) =>
  `当前会议,${name}意见不通过，无法结束会议，请联系${name}填写同意意见后结束会议！`

test.each([
  [[], undefined],
  [
    [
      ['孙梅', '0'],
      ['何俊', '0'],
    ],
    undefined,
  ],
  [
    [
      ['孙梅', '0'],
      ['何俊', '1'],
    ],
    against('何俊'),
  ],
  [
    [
      ['孙梅', undefined],
      ['何俊', '1'],
    ],
    silent('孙梅'),
  ],
  [
    [
      ['孙梅', '1'],
      ['何俊', ''],
    ],
    against('孙梅'),
  ],
] as [[string, string | undefined][], string | undefined][])(
  'the first participant who has not agreed is named: %j',
  (opinions, objection) => {
    expect(objectionOf(opinions.map(([userName, result]) => ({ userName, result })))).toBe(objection)
  },
)

test('nobody waits for the creator, but for a namesake', () => {
  const [own, namesake, other] = [
    { userName: '孙梅' },
    { userName: '孙梅' },
    { userName: '何俊', result: '0' },
  ]
  expect(othersOf([own, other], '孙梅')).toEqual([other])
  // Both silent entries are equal in value, so this shows that one of them stays, not which.
  expect(othersOf([own, namesake, other], '孙梅')).toEqual([namesake, other])
  // An empty name matches no participant here, so the list stays whole.
  expect(othersOf([own, other], '')).toEqual([own, other])
})
