/*
 * Pins the text of the intent address: strings go under `S.`, numbers under `i.`, and a `;` within
 * a value becomes `%3B`.
 */
import { expect, test } from 'vitest'
import { launchAddress } from './apps'

test('values for another app keep their kind, and nothing in them adds another value', () => {
  expect(launchAddress('com.example.site', { username: 'a;S.code=1;end', code: '', isUserCode: 1 })).toBe(
    'intent:#Intent;action=activity.MainActivity;package=com.example.site;' +
      'S.username=a%3BS.code%3D1%3Bend;S.code=;i.isUserCode=1;end',
  )
})
