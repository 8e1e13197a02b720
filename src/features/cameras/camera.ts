import { same } from '@/common/util'

export const api = 'video-monitor/projectunitdevice/'

/** A camera that is or was bound to a project. */
export interface Camera {
  id?: string
  /** The project's name. */
  name?: string
  projectCode?: string
  constName?: string
  deviceName?: string
  /** Its index code on the camera platform. */
  deviceId?: string
  deviceVersion?: number | string
  /** The part of the site that it watches. */
  unitTypeStr?: string
  assignmentContent?: string
  /** When it was bound and unbound; the latter is empty while it is bound. */
  createTime?: string
  unbindTime?: string
}

declare module '@/platform/storage' {
  interface Stored {
    /** The camera that the page about to open shows, and its index code. */
    temp_video_params: Camera
    cameraIndexCode: string
  }
}

/** Cameras of the newer generation play in this app, the older ones in the companion app. */
export const isNewer = (camera: Camera) => same(camera.deviceVersion, 2)
