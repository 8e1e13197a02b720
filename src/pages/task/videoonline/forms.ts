import type { RoomForm } from '@/blocks/meeting-room/form'

/** The form that each kind of meeting has in its room, by the meeting's `checkType`. */
export const forms: Partial<Record<string, RoomForm>> = {
  1: { load: () => import('./forms/remote_survy_form.vue') },
  2: { load: () => import('./forms/check_form.vue') },
  3: { load: () => import('./forms/js_video_accpet_check_form.vue') },
  4: { load: () => import('./forms/deliver_check_form.vue') },
  5: { load: () => import('./forms/remote_video_form.vue') },
  8: { load: () => import('./forms/remote_special_video_form.vue') },
  10: { load: () => import('./forms/js_video_dimens_ten_form.vue') },
  11: { load: () => import('./forms/wh_remote_special_video_form.vue') },
  12: { load: () => import('./forms/js_face_video_form.vue') },
  13: { load: () => import('./forms/js_face_video_form.vue') },
}
