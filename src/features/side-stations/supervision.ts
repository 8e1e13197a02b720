/*
 * Describes a side-station that is recorded on site without a review, as one StationKind driven by
 * a table of stand types. The report's standType picks an entry, which supplies the displayed
 * name, the media fields and the checks that go with them. The shared project rows, the time and
 * the description are laid around those fields, and sending joins the entered values with the time
 * and place from presenceOf.
 */
import { given, video, type Field } from '@/blocks/forms/fields'
import { openTaskList, type StepEnd } from '@/blocks/workflow/task'
import { needed, type Check } from '@/common/checks'
import { same } from '@/common/util'
import {
  description,
  duration,
  presenceOf,
  projectFields,
  reportChecks,
  sitePhotos,
  takes,
  type MediaName,
  type StandReport,
  type StationKind,
} from './stand-report'

interface StandType {
  name: string
  media: Field<StandReport>[]
  /**
   * These run between the check of the description and that of the start time, as reportChecks
   * places them.
   */
  needs: Check<StandReport>[]
  /** What a finished report words differently. */
  finished?: Partial<Pick<StandType, 'name' | 'media'>>
}

/**
 * The media fields that prepare looks through; a name left out here could be filled only while the
 * report is at status 1.
 */
const mediaNames: MediaName[] = ['northImg', 'eastImg', 'southImg', 'disclosure']

const siteVideo = (label: string, name: MediaName) =>
  video<StandReport>(label, name, { editable: takes(name) })

/**
 * Shared by the mast's fields while recording and when finished, so that only the label of
 * northImg differs between the two.
 */
const installation = [sitePhotos('安装过程照片:', 'eastImg'), siteVideo('塔体安装过程视频:', 'southImg')]

/**
 * Keyed by standType. The keys are strings at run time, so 3 and '3' find the same entry once
 * typeOf has converted the value.
 */
const standTypes: Record<string, StandType> = {
  2: {
    name: '开工旁站',
    media: [siteVideo('施工现场交底过程视频:', 'northImg'), sitePhotos('现场交底文档资料:', 'disclosure')],
    needs: [
      needed('northImg', '请上传施工现场交底视频'),
      needed('disclosure', '请至少上传一张现场交底文档资料'),
    ],
    finished: { name: '基础旁站' },
  },
  3: {
    name: '塔身旁站',
    media: [sitePhotos('现场交底文档资料:', 'northImg'), ...installation],
    needs: [needed('northImg', '请至少上传一张塔身(现场交底文档资料)')],
    finished: { media: [sitePhotos('塔身(现场交底文档资料):', 'northImg'), ...installation] },
  },
  4: {
    name: '验收旁站',
    media: [
      sitePhotos('各分部完工照片:', 'northImg'),
      siteVideo('验收过程视频（涵盖各分部完成情况及现场验收人员情况）:', 'eastImg'),
    ],
    needs: [needed('northImg', '请至少上传一张验收照片'), needed('eastImg', '请上传现场验收视频')],
  },
  5: {
    name: '改造旁站',
    media: [sitePhotos('改造完工后照片:', 'northImg')],
    needs: [needed('northImg', '请至少上传改造完工后照片')],
  },
}

/**
 * Keeps a report with a missing or new standType usable: one unlabelled photo group, and no media
 * demanded.
 */
const unknownType: StandType = { name: '', media: [sitePhotos('', 'northImg')], needs: [] }

const typeOf = ({ standType }: StandReport) => standTypes[String(standType)] ?? unknownType

/**
 * The time is handed in because it differs: the stopwatch while recording, the stored duration
 * once finished.
 */
const fieldsOf = ({ name, media }: StandType, time: Field<StandReport>): Field<StandReport>[] => [
  ...projectFields,
  given('旁站类型', () => name),
  time,
  description,
  ...media,
]

/** What a stand type has no group for goes back as it came. */
function send(report: StandReport): StepEnd {
  const { projectId, standType, standDesc, eastImg, northImg, southImg, westImg, disclosure } = report
  // Only type 3 has a field for southImg, so only there does a missing value become an empty
  // string.
  return {
    flag: 'ok',
    variables: {
      projectId,
      eastImg: eastImg ?? '',
      northImg: northImg ?? '',
      standDesc,
      southImg: same(standType, 3) ? (southImg ?? '') : southImg,
      westImg,
      disclosure,
      ...presenceOf(report),
    },
  }
}

/** The start of works, the mast's body, the acceptance or a renovation: recorded on site, without a review. */
export const supervision: StationKind = {
  path: 'blade-desk/process/supervisorreport/detail',
  // At each status the same is needed.
  prepare(report) {
    // An empty string counts as lacking too. The list is fixed here, so a field stays editable
    // after its first photo is added.
    report.lacking = mediaNames.filter((name) => !report[name])
  },
  title: (report) => report?.standTypeStr || '监理旁站',
  isTimed: () => true,
  offSiteQuestion:
    '偏离实际旁站点位10公里以上，是否继续旁站，继续旁站只能选择相册中的照片，不能直接拍照？偏离标准：项目站点经纬度与当前位置偏离过大！',
  fields: (report, stopwatch) => fieldsOf(typeOf(report), stopwatch),
  // The later spread wins: type 2 changes its name and keeps its media, type 3 does the reverse,
  // and types 4 and 5 stay as they are.
  finishedFields: (report) => fieldsOf({ ...typeOf(report), ...typeOf(report).finished }, duration),
  step: (report) => ({
    text: '处理',
    deed: 'send',
    checks: reportChecks(typeOf(report).needs),
    send,
    after: openTaskList,
  }),
}
