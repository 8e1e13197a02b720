/*
 * Publishes two sets of fixed articles and keeps each user's pushed messages. Both sets go through
 * `publish`, which builds the articles once and registers a list and a detail route for them.
 * Messages live in the state of the platform, where reading one changes its status, and the count
 * of unread ones is taken from the same objects.
 */
import { storeFile } from '../../blocks/media/files'
import { everybody, people } from '../../blocks/persons/people'
import { numberedPageOf, pageOf, refuse, type Platform } from '../../machinery/platform'
import { projects } from '../../blocks/projects/projects'

/** What the platform publishes for reading, and the messages that it pushes to each user. */
export default function notices(platform: Platform): void {
  publish(platform, 'tool/knowledge', 'know', [
    ['登高作业安全须知', '安全知识', heights, '登高作业检查表'],
    ['基坑开挖与支护要点', '施工工艺', pits, ''],
    ...Array.from({ length: 11 }, (_, index) => [`质量通病防治第${index + 1}讲`, '质量管理', pits, '']),
  ])
  publish(platform, 'tool/notify', 'notice', [
    ['关于加强汛期站址巡查的通知', '工作通知', flood, ''],
    ['五一假期作业报备安排', '工作通知', holiday, '假期值班安排'],
  ])

  const messages = platform.state(pushMessages)
  // Gives a new array but the same message objects, so a status set through it shows in later
  // lists and counts.
  const of = (userId: string) => messages.filter((message) => message.userId === userId)

  platform.on('GET', 'pushMsg/pushmsg/list', ({ userId, fields }) => pageOf(of(userId), fields))
  platform.on('GET', 'pushMsg/pushmsg/number', ({ userId }) => ({
    pushMsg: of(userId).filter(({ status }) => status === 1).length,
  }))
  platform.on('POST', 'pushMsg/pushmsg/submit', ({ userId, body }) => {
    // Searches only the user's own messages; the id of somebody else's is refused like an unknown
    // one.
    const message = of(userId).find(({ id }) => id === (body as { id: string }).id) ?? refuse('消息不存在')
    message.status = 2
    return true
  })
}

/** Offers articles for reading; each kind has a word of its own at the start of its fields. */
function publish(platform: Platform, path: string, word: string, texts: string[][]): void {
  // Each article is a day older than the one before: the thirteenth, index 12, is dated
  // 2026-04-16. From index 19 on, the day would lose its second digit.
  const articles = texts.map(([title, type, content, file], index) => ({
    id: platform.newId(),
    createUserName: people.provinceReviewer.name,
    createTime: `2026-04-${28 - index} 09:00:00`,
    [`${word}Title`]: title,
    [`${word}TypeName`]: type,
    [`${word}Content`]: content,
    [`${word}File`]: file,
  }))
  platform.on('GET', `${path}/list`, ({ fields }) => numberedPageOf(articles, fields))
  platform.on('GET', `${path}/detail`, ({ fields, origin }) => {
    const article = articles.find(({ id }) => id === fields.id) ?? refuse('内容已被删除')
    const name = article[`${word}File`]
    // The attachment is made up on request from its name and the article's text. In the list the
    // file field holds just the name; the detail replaces it with what `storeFile` returns, or
    // leaves it empty when there is no attachment.
    const file = new File([`${name}\n\n${article[`${word}Content`]}`], `${name}.txt`, { type: 'text/plain' })
    return { ...article, [`${word}File`]: name && storeFile(platform, file, origin) }
  })
}

/**
 * The texts may stand below their use because `notices` reads them only when it is called, after
 * the module has loaded.
 */
const heights =
  '一、作业人员持有效登高证上岗，证件随身携带。\n二、上塔前检查安全带、安全帽和防坠装置，两人互检后方可登塔。\n三、风力六级以上、雷雨、大雾天气停止登高作业。\n四、塔下设置警戒区，专人监护，严禁抛掷工具和材料。'
const pits =
  '开挖前核对地下管线，坑边一米内不得堆土。深度超过一点五米时按方案放坡或支护，雨后先检查边坡再下坑。浇筑前由监理现场验收并拍照留存。'
const flood =
  '各市分公司：\n近期降雨增多，请组织维护单位对山区、河道沿线站址开展一次全面巡查，重点检查塔基、护坡和排水沟。发现隐患当日上报，处理前设置警示标志。'
const holiday =
  '假期期间确需施工的站址，请于4月29日17:00前完成每日作业填报。值班安排见附件，现场问题先电话联系区域经理。'

/** Each user has read some of the messages; three wait. */
function pushMessages(platform: Platform) {
  const kinds = ['现场作业打卡待审核', '会议邀请', '隐蔽工程验收待办', '作业计划已通过']
  // Everybody gets twelve messages, one for each of the first twelve projects, newest first. The
  // kinds repeat after four, so index 5 is a '会议邀请' again.
  return everybody.flatMap(({ id: userId }) =>
    Array.from({ length: 12 }, (_, index) => ({
      id: platform.newId(),
      userId,
      keyword1: kinds[index % kinds.length],
      keyword2: `2026-04-${30 - index} 08:3${index % 10}`,
      first: `${projects[index].name}有新的进展，请及时查看处理。`,
      status: index < 3 ? 1 : 2,
    })),
  )
}
