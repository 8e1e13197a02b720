import type { MediaType } from '@/blocks/media/records'

/** What the pages for photos and those for videos call things, and where they lead. */
export interface MediaKind {
  type: MediaType
  title: string
  /** How many are captured together. */
  limit: number
  /** The page that captures, and the caption of its description. */
  capturePage: string
  description: string
  noDescription: string
  noMedia: string
  uploading: string
  nothingTicked: string
  /** Leads back to what was captured and not saved. */
  unsaved: string
  /** The search looks at the descriptions too, and follows every change of its text. */
  inTitle: boolean
  newestFirst: boolean
}

export const photos: MediaKind = {
  type: '1',
  title: '照片采集',
  limit: 4,
  capturePage: 'pages/apps/photo',
  description: '照片描述',
  noDescription: '照片描述不能为空',
  noMedia: '照片不能为空',
  uploading: '照片上传中...',
  nothingTicked: '请选择需要上传的图片',
  unsaved: '有拍好的照片还没有保存，点这里继续',
  inTitle: true,
  newestFirst: true,
}

export const videos: MediaKind = {
  type: '2',
  title: '视频采集',
  limit: 1,
  capturePage: 'pages/apps/connection',
  description: '视频描述',
  noDescription: '视频描述不能为空',
  noMedia: '视频不能为空',
  uploading: '视频上传中...',
  nothingTicked: '请选择需要上传的视频',
  unsaved: '有录好的视频还没有保存，点这里继续',
  inTitle: false,
  newestFirst: false,
}
