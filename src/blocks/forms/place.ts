import { isOnItsWay, uploadingText, type Place } from '@/blocks/media/form-captures'
import { addCapture, capturesOf, noteField, removeCapture } from '@/blocks/records/notes'

/** The place of a field's captures. It stands in the record, and so outlasts whatever draws it. */
export function placeIn(row: object, field: string, time?: string): Place {
  return {
    get waiting() {
      return capturesOf(row).flatMap((capture) => (capture.field === field ? [capture.media] : []))
    },
    add(media) {
      if (media.type === '1') noteField(row, 'groups', field)
      addCapture(row, { media, field, time })
    },
    remove: (media) => removeCapture(row, media),
  }
}

/** A form isn't sent without what its user has captured for it. */
export function refusalOf({ waiting }: Place): string | undefined {
  if (waiting.some(isOnItsWay)) return uploadingText
  return waiting.length ? '有照片或视频尚未上传，请重新上传或删除后再提交' : undefined
}
