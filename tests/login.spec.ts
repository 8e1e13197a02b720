import { expect, people, test } from './app'

test('a login sends the form body of the platform and lands on the to-do tab', async ({ app, platform }) => {
  await app.logIn(people.worker)
  const [sent] = platform.sent('blade-auth/oauth/token')
  expect(sent.text).toBe(
    'isUserCode=1&username=sgytchenyu&password=793239beed23cff0a99388438be89eae&grant_type=password&scope=all&captcha=',
  )
  expect(sent.headers.get('authorization')).toBe('Basic b3J2ZXg6b3J2ZXhfc2VjcmV0')
  expect(sent.headers.get('blade-auth')).toBeNull()
  await expect(app.on('pages/task/home')).toBeVisible()
})
