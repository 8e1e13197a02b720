import { choosePhoto, chooseVideo, recordVideo, takePhoto } from '@/platform/camera'
import { chooseAction } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'

/** Where a photo or a video can come from: the phone, or a page on which stored ones are chosen. */
export interface MediaSource {
  text: string
  take?: () => Promise<File | undefined>
  page?: string
  /** Leaves for the page what it reads of the project beside its id. */
  handOn?: (project: MediaProject) => void
}

export const camera: MediaSource = { text: '相机', take: takePhoto }
export const personalAlbum: MediaSource = { text: '个人相册', page: 'pages/apps/photoselect' }
export const unitAlbum: MediaSource = { text: '单位相册', page: 'pages/apps/photonetselect' }
export const photoSources = [camera, personalAlbum, unitAlbum]

/** How many photos a group holds, unless its form says otherwise. */
export const usualLimit = 4

export const recorder: MediaSource = { text: '相机', take: recordVideo }
export const unitVideos: MediaSource = { text: '单位视频', page: 'pages/apps/videoselectOne' }
export const videoSources = [recorder, unitVideos]

/** The phone itself lets the user choose between its camera and its album. */
export const phonePhotos: MediaSource = { text: '拍照或相册', take: choosePhoto }
export const phoneVideos: MediaSource = { text: '录像或相册', take: chooseVideo }

/** The project of a form: whose photos and videos the albums offer, and what new ones are marked with. */
export interface MediaProject {
  id: string
  name: string
}

/** Lets the user choose where the next one comes from, unless there is but one source. */
export async function chooseSource(
  sources: MediaSource[],
  project?: MediaProject,
): Promise<MediaSource | undefined> {
  const index = sources.length > 1 ? await chooseAction(sources.map(({ text }) => text)) : 0
  if (index === undefined) return undefined
  if (project) {
    setStorage('projectId', project.id)
    sources[index].handOn?.(project)
  }
  return sources[index]
}
