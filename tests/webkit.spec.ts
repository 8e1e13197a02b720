/*
 * Takes one journey through the app in a real WebKit: projects are synced, a photo and a video are
 * captured, the app is opened again, both are uploaded and a form is sent. The `phone` fixture
 * drives the window by script, while `platform` shows what arrived. The order matters, since the
 * uploads rely on the captures and on the project synced before them.
 */
import { randomBytes } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { projects } from '../server/blocks/projects/projects'
import { demoPassword, expect, people, test as base } from './app'
import { photo } from './files'
import { hasWebKit, WebKit } from './webkit'

/**
 * A browser starts only for a test that asks for `phone`, and is closed once that test is over.
 */
const test = base.extend<{ phone: WebKit }>({
  phone: async ({}, use) => {
    const phone = await WebKit.start()
    await use(phone)
    phone.close()
  },
})

test.skip(!hasWebKit, 'WebKit’s driver is not installed')

test('in WebKit’s private mode projects are synced, captures outlive the app and go up whole, and a form is sent', async ({
  phone,
  platform,
  url,
}, testInfo) => {
  test.slow()
  // Changing only the hash moves to another route without loading the app anew, unlike `goto` in
  // `logIn`.
  const open = (route: string) => phone.run('location.hash = arguments[0]', `#/${route}`)
  const logIn = async () => {
    await phone.goto(url)
    await phone.fill('请输入用户', people.areaManager.account)
    await phone.fill('请输入密码', demoPassword)
    await phone.tap('登录', '[type=submit]')
    await phone.find('[data-route="pages/task/home"]')
  }
  const save = async (kind: string, list: string, name: string, bytes: Buffer) => {
    // The driver hands a file to the page by its path, so the bytes have to be on disk first.
    writeFileSync(testInfo.outputPath(name), bytes)
    await open(list)
    await phone.tap('采集', '[aria-label=采集]')
    await phone.capture(testInfo.outputPath(name), `添加${kind}`)
    await phone.find('main [src^="blob:"]')
    await phone.fill(`${kind}描述`, '基坑开挖')
    await phone.tap('保存', '.bottom-bar button')
    await phone.find('.media-row', '未上传')
  }
  const upload = async (list: string) => {
    await open(list)
    await phone.tap('基坑开挖')
    await phone.tap('上传', '.van-action-sheet button')
    await phone.find('.media-row', '已上传')
  }

  await logIn()
  await phone.tap('我的', '[role=tab]')
  await phone.tap('同步项目信息', '.van-field')
  await phone.find('.pick-sheet', '云汀市')
  await phone.tap('确认')
  await phone.find('.van-cell', projects[0].name)

  // No encoder can make it smaller, and it is too large to be kept in one piece.
  const recording = randomBytes(9_000_000)
  await save('照片', 'pages/apps/photolist', 'photo.bmp', photo().buffer)
  await save('视频', 'pages/apps/connectionlist', 'video.mp4', recording)

  // Whoever opens the app anew while it is writing leaves a page behind that WebKit keeps as it is.
  await open('pages/apps/photo')
  // `find` runs this with `element` as the field it found. The timer goes on after the call
  // returns, so input is still arriving when `logIn` loads the app again.
  const typing = `setInterval(() => {
    element.value += '.'
    element.dispatchEvent(new Event('input'))
  })`
  await phone.find('[placeholder="照片描述"]', '', typing)
  await logIn()
  await upload('pages/apps/photolist')
  // An error makes `find` try again, so this waits until the picture is decoded at its full width
  // of 200.
  await phone.find('.media-row img', '', `if (element.naturalWidth !== 200) throw new Error('no picture')`)
  await upload('pages/apps/connectionlist')
  // The photo was captured as a BMP and has to arrive as a JPEG, under the project that was
  // synced.
  const [picture] = platform.sent('blade-resource/oss/endpoint/put-img-file')
  expect([picture.file?.type, picture.fields.projectId]).toEqual(['image/jpeg', projects[0].id])
  const [{ file }] = platform.sent('blade-resource/oss/endpoint/put-file')
  expect([file!.name, recording.equals(Buffer.from(await file!.arrayBuffer()))]).toEqual(['video.mp4', true])

  await open('pages/task/home')
  await phone.fill('请输入项目名称搜索', projects[24].name)
  await phone.tap(projects[24].name)
  await phone.find('.list-card', 'AI智能预警', `element.querySelector('.open').click()`)
  await phone.fill('处理意见', '已要求佩戴安全帽')
  await phone.tap('提交')
  // The tap returns before the request arrives. Comparing with a list of one also fails if the
  // form is sent twice.
  await expect
    .poll(() => platform.sent('blade-flow/work/complete-task').map(({ body }) => body))
    .toMatchObject([{ variables: { dealOpinion: '已要求佩戴安全帽' } }])
})
