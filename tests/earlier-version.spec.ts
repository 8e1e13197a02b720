/*
 * Fills a browser with the storage of a phone under version 1.9.9 and checks that today's app
 * still reads it. furnish writes the snapshot to localStorage and to four IndexedDB databases, one
 * of which holds a whole SQLite file. giveKnownIds then makes the platform's tasks match the ids
 * in that snapshot. Both must be done before the app starts, because it looks for its data and
 * tasks from then on. The tests go on to open the forms and lists and compare them with what the
 * snapshot holds.
 */
import type { Page } from '@playwright/test'
import startSqlite from 'sql.js'
import { projects } from '../server/blocks/projects/projects'
import { workflow } from '../server/machinery/workflow'
import type { Platform } from '../server/machinery/platform'
import { expect, people, test, type App } from './app'
import phone from './phone-1.9.9.json' with { type: 'json' }

/**
 * What a phone had stored under version 1.9.9. Whoever changes one of these shapes reads the former one too, or tells the
 * user what is lost: this file stays as it is.
 */
async function furnish(page: Page, url: string, rows = phone.tables) {
  const { Database } = await startSqlite()
  // Runs the statements in memory and exports the database file. Its bytes cross into the page as
  // a plain array of numbers and become a Uint8Array again there; under the name tables they
  // replace the statements of the snapshot.
  const tables = [...new Database().run(rows.join(';')).export()]
  // The app itself doesn't run here.
  await page.goto(`${url}/static/icon.png`)
  // Storage belongs to an origin, so the page must already stand on the app's own address when
  // this runs.
  await page.evaluate(
    async ({ localStorage: values, secrets, drafts, files, tables }) => {
      const put = (name: string, store: string, key: string, value: unknown) =>
        new Promise<void>((done) => {
          const opening = indexedDB.open(name)
          // Fires just when the database is new, so each database gets the one store named in its
          // first put. The store has no key path, which is why put passes the key separately.
          opening.onupgradeneeded = () => opening.result.createObjectStore(store)
          opening.onsuccess = () => {
            const writing = opening.result.transaction(store, 'readwrite')
            writing.objectStore(store).put(value, key)
            // Waits for the whole transaction and not just for the request, so the value is
            // committed before the next step.
            writing.oncomplete = () => done()
          }
        })
      const algorithm = { name: 'AES-GCM', length: 256 }
      // The key can't be exported (false), but IndexedDB can store the key object itself.
      const key = await crypto.subtle.generateKey(algorithm, false, ['encrypt', 'decrypt'])
      const seal = async (text: string) => {
        // AES-GCM needs a fresh iv for each text under the same key. It is kept beside the
        // encrypted text, since decryption needs it again.
        const iv = crypto.getRandomValues(new Uint8Array(12))
        const bytes = new TextEncoder().encode(text)
        return { iv, text: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, bytes) }
      }
      // The changes of a draft are a text of their own.
      const textOf = (steps: object) =>
        JSON.stringify(steps, (name, part: unknown) => (name === 'text' ? JSON.stringify(part) : part))

      for (const [name, value] of Object.entries(values)) localStorage.setItem(name, JSON.stringify(value))
      // The same key seals secrets and drafts, so neither could be opened without this entry.
      await put('secure', 'secrets', 'key', key)
      for (const [name, text] of Object.entries(secrets))
        await put('secure', 'secrets', name, await seal(text))
      // Inside a draft, a part named text becomes JSON within JSON: {"text":{"a":1}} is sealed as
      // {"text":"{\"a\":1}"}. A reader has to parse twice. The time stays outside the seal.
      for (const [name, { time, sealed }] of Object.entries(drafts))
        await put('drafts', 'drafts', name, { time, sealed: await seal(textOf(sealed)) })
      // A file given as a string is an address whose content is fetched and stored as a Blob;
      // other values are stored as they are.
      for (const [path, file] of Object.entries(files))
        await put('files', 'files', path, typeof file === 'string' ? await (await fetch(file)).blob() : file)
      await put('database', 'database', 'app.db', new Uint8Array(tables))
    },
    { ...phone, tables },
  )
}

/** Gives the records of the supervisor's tasks the ids under which that phone knew them. */
function giveKnownIds(platform: Platform) {
  // The keys are those of the flows. The id of a task derives from its record: 'side-station'
  // gives 'side-station-task'.
  const records = {
    StandReport: { id: 'side-station' },
    ConstpersonReport: { id: 'person-check' },
    MaterialReport: { id: 'material-check', materialDetailList: [{ name: '钢筋' }, { name: '水泥' }] },
  }
  for (const [kind, record] of Object.entries(records)) {
    const tasks = workflow(platform).open(people.supervisor.id)
    const task = tasks.find(({ process }) => process.flow.key === kind)!
    task.id = `${record.id}-task`
    // Changes the record in place, so fields not named above keep their values. An open task of
    // the kind must exist, or the line before would throw.
    Object.assign(task.process.record, record)
  }
}

async function openTask(app: App, project: { name: string }, kind: string) {
  await app.open('pages/task/home')
  await app.openProject(project)
  await app.taskCard(kind).click()
}

const soil = (app: App) => app.shown.getByRole('region', { name: '地基基础土质照片' })

test('an update finds all that was entered before it', async ({ app, page, platform, url }) => {
  test.slow()
  giveKnownIds(platform)
  await furnish(page, url)
  await app.start('?now=2026-05-01T12:00')
  await expect(app.shown.getByPlaceholder('请输入用户')).toHaveValue(people.supervisor.account)
  // Checks just that a password was restored, without spelling it out.
  await expect(app.shown.getByPlaceholder('请输入密码')).not.toHaveValue('')
  await app.tap('登录')

  await openTask(app, projects[0], '基础旁站')
  await app.confirm('本次旁站已于 05-01 09:00 开始计时', '继续计时')
  // From 09:00 to the clock's 12:00 makes three hours. The count began some seconds past the full
  // minute or not, so 02:59 and 03:00 both pass.
  await expect(app.shown.getByRole('timer')).toHaveText(/^02:59|^03:00/)
  await expect(app.shown.getByLabel('旁站的关键部分')).toHaveValue('分三层浇筑')
  await app.tap('照片未上传，重新上传', soil(app))
  await expect(soil(app).locator('img')).toHaveAttribute('src', /upload/)
  // The photo is uploaded now but keeps the time and place of its taking: 09:00:06, not 12:00.
  expect(platform.sent('blade-resource/oss/endpoint/put-img-file')[0].fields).toMatchObject({
    collectTime: '2026-05-01 09:00:06',
    latitude: '26.09673',
    projectId: projects[0].id,
  })

  await openTask(app, projects[0], '材料到场检验')
  await expect(app.shown.getByLabel('材料名称')).toHaveCount(2)
  // The platform calls the second row 水泥, so 螺栓 can only come from the stored draft.
  await expect(app.shown.getByLabel('材料名称').last()).toHaveValue('螺栓')
  await openTask(app, projects[5], '施工人员检查')
  const manager = app.shown.getByRole('group', { name: '项目经理' })
  await expect(manager.getByRole('radio', { checked: true })).toHaveText('不相符')
  await app.open('pages/apps/jsgl/dailywork_add')
  await expect(app.shown.getByLabel('具体施工内容')).toHaveValue('塔身第三节吊装')

  await app.open('pages/apps/photo')
  await expect(app.shown).toContainText('1/4')
  await expect(app.shown.getByPlaceholder('照片描述')).toHaveValue('塔身吊装')
  await app.open('pages/apps/photolist')
  await expect(app.shown.locator('.media-row', { hasText: '基坑开挖' })).toContainText('未上传')
  await app.open('pages/my/chooseproject')
  await expect(app.shown.getByRole('radio')).toHaveCount(2)
})

test('a table that lacks a column takes a photo whose row never reached it', async ({
  app,
  page,
  platform,
  url,
}) => {
  giveKnownIds(platform)
  // Leaves out the row of the soil photo, so the form's draft mentions a photo that the table
  // doesn't know. The column is dropped last, as the statements run in order and the table must
  // exist by then.
  const rows = phone.tables.filter((statement) => !statement.includes('地基基础土质照片'))
  await furnish(page, url, [...rows, 'ALTER TABLE tb_media DROP COLUMN timeType'])
  await app.logIn(people.supervisor, '', '?now=2026-05-01T12:00')
  await openTask(app, projects[0], '基础旁站')
  await app.confirm('开始计时', '继续计时')
  // Uploading must work from what is left, without the row and without the column.
  await app.tap('照片未上传，重新上传', soil(app))
  await expect(soil(app).locator('img')).toHaveAttribute('src', /upload/)
})
