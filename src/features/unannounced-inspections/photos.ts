/*
 * Describes where an inspection's photos come from and how they are uploaded, for the photo fields
 * of its items.
 */
import type { PhotoOptions } from '@/blocks/forms/fields'
import { camera, type MediaSource } from '@/blocks/media/sources'
import { uploadFlightImgFile } from '@/common/helper'
import { setStorage } from '@/platform/storage'

const flightAlbum: MediaSource = {
  text: '单位相册',
  page: 'pages/apps/flight/flightphotoselect',
  // The album page is handed the project's name through storage.
  handOn: ({ name }) => setStorage('projectName', name),
}

/** The photos of an inspection have an album and an upload of their own. */
export const flightPhotos: PhotoOptions = {
  sources: [camera, flightAlbum],
  removalTitle: '提示',
  // The position is awaited first, so when it can't be had the error ends the upload before the
  // photo is sent.
  upload: async (photo, { collectTime, place, projectName }) => {
    const { latitude, longitude } = await place()
    return uploadFlightImgFile(photo, collectTime, latitude, longitude, '1', projectName)
  },
}

export const positionTexts = {
  missing: '请打开定位或授权定位权限,重新定位！',
  failed: '请打开定位或授权定位权限',
}
