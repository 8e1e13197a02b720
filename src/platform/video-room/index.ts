/**
 * Live video between the people of a room. A page shows its own user in a `LocalView`, which joins the room and leaves
 * it with the page, and each of the others in a `RemoteView`.
 */

export { default as LocalView } from './LocalView.vue'
export { default as RemoteView } from './RemoteView.vue'
export { exitRoom, switchCamera } from './room'
export type { RoomService, StateChange } from './room'
