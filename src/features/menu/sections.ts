/*
 * Holds a fixed table of sections with their entries and reduces it to what one user gets to see.
 * Titles and entries are decided separately: a title depends on the group of its section, an entry
 * on its own code, so either can remain without the other. Being offline is looked at before the
 * menu in both decisions. The table itself is never changed, so the result can be worked out anew
 * whenever the menu, the connection or the flight flag changes.
 */
import type { MeetingCounts } from './badges'
import { showMenu, showMenuTitle, type Menu } from './codes'
import type { IconName } from './icons'

/** The functions of the app, as the apps tab offers them. */

export interface Entry {
  text: string
  icon: IconName
  /**
   * Not unique: 视频查勘 and (维护)交付验收 both open pages/apps/video, and only the type and checkType in
   * `leaves` differ, 1 for the one and 4 for the other.
   */
  page: string
  /** The menu code that shows the entry; without one it stands for everybody. */
  code?: string
  /** What waits there for the user. */
  count?: keyof MeetingCounts
  /** Carries a mark without a number. */
  marked?: boolean
  /** The business line that it belongs to. */
  line?: 'construction' | 'maintenance'
  /** What the opened page finds in storage. */
  leaves?: { type?: number; checkType?: number; safeCheckAdd?: boolean }
}

interface Section {
  title: string
  /** The group of the menu that brings the title. */
  group: 'tools' | 'scene'
  /** What is left of it without a connection, whatever the menu says. */
  offline?: 'nothing' | 'title' | 'everything'
  /** The entries stand only where the title does. */
  titled?: boolean
  /** For those who take part in unannounced inspections. */
  flight?: boolean
  /**
   * Shown in this order, since filtering keeps it.
   */
  entries: Entry[]
}

/**
 * Declared with const so that the type stays the literal that `line` accepts; a widened string
 * would not fit the entries below.
 */
const construction = 'construction'
const maintenance = 'maintenance'

/**
 * The order here is the order on the screen. Several sections share the group "scene", so a single
 * menu path such as /scene/vmonitor brings the titles of all of them that this user can get, while
 * their entries still wait for their own codes.
 */
const sections: Section[] = [
  {
    title: '常用工具',
    group: 'tools',
    offline: 'everything',
    titled: true,
    entries: [
      { text: '照相采集', icon: 'photo', page: 'pages/apps/photolist', code: 'photographic' },
      { text: '视频采集', icon: 'video', page: 'pages/apps/connectionlist', code: 'videoCapture' },
    ],
  },
  {
    title: '人脸库',
    group: 'tools',
    offline: 'nothing',
    entries: [
      { text: '人脸采集', icon: 'faceCapture', page: 'pages/apps/facevz_list', code: 'addvzface' },
      { text: '人脸效验', icon: 'faceCheck', page: 'pages/apps/falsehood' },
    ],
  },
  {
    title: '项目设计',
    group: 'scene',
    entries: [
      {
        text: '视频查勘',
        icon: 'survey',
        page: 'pages/apps/video',
        code: 'remoteViewing',
        count: 'videoCountOne',
        leaves: { type: 1, checkType: 1 },
      },
      {
        text: '上站路线详述',
        icon: 'route',
        page: 'pages/apps/stationdesc',
        leaves: { safeCheckAdd: true },
      },
    ],
  },
  {
    title: '项目实施',
    group: 'scene',
    offline: 'title',
    entries: [
      {
        text: '(建设)每日作业填报',
        icon: 'plan',
        page: 'pages/apps/jsgl/dailyworklist',
        code: 'jsgldailywork',
        line: construction,
      },
      {
        text: '(建设)现场作业打卡',
        icon: 'signIn',
        page: 'pages/apps/jsgl/signin_in_list',
        code: 'jsglsignin',
        count: 'jsVideoCountEight',
        line: construction,
      },
      {
        text: '(建设)森林专项核查',
        icon: 'forest',
        page: 'pages/apps/jsgl/special_video_remote',
        code: 'videospecial',
        count: 'videoCountTen',
        line: construction,
      },
      {
        text: '施工人员身份人工认证',
        icon: 'identity',
        page: 'pages/apps/jsgl/js_face_meit_list',
        code: 'jsfacemetting',
        count: 'videoCountTwelve',
        line: construction,
      },
      {
        text: '(维护)每日作业填报',
        icon: 'planRepair',
        page: 'pages/apps/whgz/dailyworklist',
        code: 'whgzdailywork',
        line: maintenance,
      },
      {
        text: '(维护)现场作业打卡',
        icon: 'signInRepair',
        page: 'pages/apps/whgz/signin_in_list',
        code: 'whgzsignin',
        count: 'whVideoCountEight',
        line: maintenance,
      },
      {
        text: '(维护)森林专项核查',
        icon: 'forestRepair',
        page: 'pages/apps/whgz/wh_special_video_remote',
        code: 'whvideospecial',
        count: 'videoCountEleven',
        line: maintenance,
      },
      {
        text: '维护改造旁站',
        icon: 'watch',
        page: 'pages/apps/mainsuperstand_list',
        code: 'mainsuperstand',
        count: 'videoCountNine',
        line: maintenance,
      },
      {
        text: '(维护)二次浇筑',
        icon: 'concrete',
        page: 'pages/task/wh/wh_isagainPlacing_list',
        code: 'isagainPlacing',
        line: maintenance,
      },
      {
        text: '远程核查',
        icon: 'remoteCheck',
        page: 'pages/apps/video_remote',
        code: 'videoConnection',
        count: 'videoCountFive',
      },
      {
        text: '隐蔽工程验收',
        icon: 'hidden',
        page: 'pages/apps/hideProjectVideo',
        code: 'concealprojectreport',
        count: 'videoCountSix',
      },
      {
        text: '分部验收',
        icon: 'parts',
        page: 'pages/apps/video_departaccept',
        count: 'videoCountSeven',
      },
      {
        text: '安全质量检查记录',
        icon: 'safety',
        page: 'pages/apps/safeCheckList',
        code: 'safecheck',
        leaves: { safeCheckAdd: true },
      },
    ],
  },
  {
    title: '项目验收',
    group: 'scene',
    offline: 'title',
    entries: [
      {
        text: '完工验收',
        icon: 'completion',
        page: 'pages/apps/jsgl/video/js_video_check_list',
        code: 'InternalAcceptance',
        count: 'videoCountThree',
        line: construction,
        leaves: { type: 3, checkType: 3 },
      },
      {
        text: '(维护)内部验收',
        icon: 'inside',
        page: 'pages/apps/whgz/video/video_check_list',
        code: 'whInternalAcceptance',
        count: 'whVideoCountThree',
        line: maintenance,
        leaves: { checkType: 3 },
      },
      {
        text: '(维护)交付验收',
        icon: 'delivery',
        page: 'pages/apps/video',
        code: 'deliveryandAcceptance',
        count: 'videoCountFour',
        line: maintenance,
        leaves: { type: 4, checkType: 4 },
      },
      {
        text: '交维验收',
        icon: 'handover',
        page: 'pages/apps/jsgl/videodimensioncheck/js_video_dimens_list',
        code: 'videodimensioncheck',
        line: construction,
        leaves: { type: 10, checkType: 10 },
      },
    ],
  },
  {
    title: '视频监控',
    group: 'scene',
    offline: 'title',
    entries: [{ text: '视频监控', icon: 'surveillance', page: 'pages/apps/monitorList', code: 'vmonitor' }],
  },
  {
    title: '飞行检查',
    group: 'scene',
    flight: true,
    entries: [
      {
        text: '待办任务(飞)',
        icon: 'tasks',
        page: 'pages/apps/flight/task/flight_process_todo',
        marked: true,
      },
      {
        text: '单站检查',
        icon: 'mast',
        page: 'pages/apps/flight/flightsitesingle/flightsitesingle_list',
        code: 'flightsitesingle',
        marked: true,
      },
      {
        text: '远程检查',
        icon: 'remoteVideo',
        page: 'pages/apps/flight/flightvideoonline_list',
        code: 'flightvideoonline',
        marked: true,
      },
      {
        text: '认可结果',
        icon: 'approval',
        page: 'pages/apps/flight/flightsitesingle/flightsingleapproval_list',
        code: 'flightsingleapproval',
        marked: true,
      },
    ],
  },
]

/** For whom the menu is drawn. */
export interface MenuUser {
  /**
   * May still be the empty menu; then no title shows, and online only entries without a code
   * remain, in sections that are not `titled`.
   */
  menu: Menu
  offline: boolean
  /**
   * Decides before the menu does: without it the section for unannounced inspections is dropped,
   * even if the menu holds its codes.
   */
  flight: boolean
}

export interface ShownSection {
  /** Empty where the entries stand without a title. */
  title: string
  /**
   * A new array, but its elements are the table's own objects, so a change to one would show up in
   * every later result.
   */
  entries: Entry[]
}

/** What the user sees: titles by the groups of the platform's menu, entries by its codes. */
export function shownSections(user: MenuUser): ShownSection[] {
  // The last filter has to follow the map, because it judges what is left after the reduction. A
  // title without entries stays, and so do entries without a title; only a section with neither
  // goes, as 人脸库 does offline, where its title becomes empty and its entries are all refused.
  return sections
    .filter(({ flight }) => user.flight || !flight)
    .map((section) => ({
      title: showsTitle(section, user) ? section.title : '',
      entries: section.entries.filter((entry) => showsEntry(section, entry, user)),
    }))
    .filter(({ title, entries }) => title || entries.length)
}

function showsTitle({ group, offline }: Section, user: MenuUser): boolean {
  // Offline, "title" and "everything" both give the title and "nothing" refuses it, without asking
  // the menu. A section that sets no `offline` falls through to the menu's groups, with or without
  // a connection.
  if (user.offline && offline) return offline !== 'nothing'
  return showMenuTitle(user.menu, group)
}

function showsEntry(section: Section, { code }: Entry, user: MenuUser): boolean {
  // Comes before the code check, so 照相采集 and 视频采集 show offline even if the menu never arrived, and
  // entries without a code, such as 分部验收, are still left out.
  if (user.offline) return section.offline === 'everything'
  // Here the code alone is not enough: "photographic" listed under /scene/ brings no group
  // "tools", so 照相采集 stays hidden. 人脸库 is not `titled`, so in the same situation "addvzface" would
  // show 人脸采集 without a heading.
  if (section.titled && !showsTitle(section, user)) return false
  // An entry without a code passes whatever the menu holds; any other needs its exact code among
  // the menu's codes.
  return !code || showMenu(user.menu, code)
}
