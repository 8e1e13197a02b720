import { everybody } from '../server/blocks/persons/people'
import { people } from './app'
import { fillRoom } from './crowd'
import { expectMoving, join, pictureOf } from './in-meeting'
import { hasMediaServer, test } from './media-server'

test.skip(!hasMediaServer, 'Janus is not installed')

test('eight people see each other', async ({ app, other, page, context, mediaServer, platform, url }) => {
  test.slow()
  void mediaServer
  const t = Date.now()
  const crowd = everybody.filter((one) => one !== people.areaManager && one !== people.supervisor).slice(0, 6)
  await fillRoom(await context.newPage(), url, platform, crowd)
  await join(app, platform, people.areaManager)
  console.log('joined', Date.now() - t)
  await join(other, platform, people.supervisor)
  console.log('joined', Date.now() - t)
  for (const guest of [...crowd, people.supervisor]) await expectMoving(pictureOf(app, guest))
  console.log('seen', Date.now() - t)
  await expectMoving(pictureOf(other, people.areaManager))
  await app.page.screenshot({ path: '/tmp/eight.png' })
  console.log('end', Date.now() - t)
})
