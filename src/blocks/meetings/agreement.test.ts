import { expect, test } from 'vitest'
import { objectionOf } from './agreement'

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
