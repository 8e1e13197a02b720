import type { Component } from 'vue'

/** The form that floats over the video of a meeting. A room loads the one of its own meeting and no other. */
export interface RoomForm {
  load: () => Promise<{ default: Component }>
  /** How much of the screen's height it covers: 75% when it doesn't say. */
  height?: string
}
