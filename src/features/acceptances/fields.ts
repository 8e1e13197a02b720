import { given, photos, video, type Field } from '@/blocks/forms/fields'
import type { Acceptance } from './acceptance'

export const meetingLines = [
  given<Acceptance>('会议类型', 'checkTypeName'),
  given<Acceptance>('房间号', 'roomNum'),
  given<Acceptance>('检查方式', 'checkMethodsName'),
]

export const project = given<Acceptance>('项目名称', 'projectName')

/** Who takes part and what about; the room writes its captions with the narrow colon. */
export const peopleLines = (colon: '：' | ':'): Field<Acceptance>[] => [
  given(`参会人员${colon}`, 'joinUsersName'),
  given(`会议内容${colon}`, 'remarks', { below: true }),
  given('会议意见', 'vidoeOption', { below: true, when: ({ vidoeOption }) => vidoeOption }),
]

/** Photos and videos of the site, on the page of a result. */
export const siteMedia = (ofPhotos: string, ofVideos: string): Field<Acceptance>[] => [
  photos(ofPhotos, 'sitePhotos', { media: { counted: false }, when: ({ sitePhotos }) => sitePhotos }),
  given(ofPhotos, () => '暂未上传验收照片', { when: ({ sitePhotos }) => !sitePhotos }),
  video(ofVideos, 'siteVideos', { when: ({ siteVideos }) => siteVideos }),
  given(ofVideos, () => '暂未上传验收视频', { when: ({ siteVideos }) => !siteVideos }),
]
