import { inject, watch, type Component, type InjectionKey, type Ref } from 'vue'

/** The form that stands below the video of a meeting. A room loads the one of its own meeting and no other. */
export interface RoomForm {
  load: () => Promise<{ default: Component }>
}

export const formShownKey: InjectionKey<Readonly<Ref<boolean>>> = Symbol('form shown')

/** Runs each time that this form is brought up. */
export function onFormShown(show: () => unknown): void {
  watch(inject(formShownKey)!, (shown) => (shown ? show() : undefined))
}
