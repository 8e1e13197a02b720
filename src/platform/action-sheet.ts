/*
 * Mounts a small Vue app of its own for each call, which takes itself and its element off the page
 * once the sheet has closed.
 */
import { ActionSheet } from 'vant'
import 'vant/es/action-sheet/style'
import { createApp, h, ref } from 'vue'

export function openActionSheet(actions: string[]): Promise<number | undefined> {
  return new Promise((resolve) => {
    const show = ref(true)
    const place = document.body.appendChild(document.createElement('div'))
    const sheet = createApp(() =>
      h(ActionSheet, {
        show: show.value,
        'onUpdate:show': (value: boolean) => (show.value = value),
        actions: actions.map((name) => ({ name })),
        cancelText: '取消',
        closeOnClickAction: true,
        closeOnPopstate: false,
        onSelect: (_: unknown, index: number) => resolve(index),
        onClosed: () => {
          // After a choice this changes nothing, since a promise settles only once; a sheet closed
          // without one answers undefined.
          resolve(undefined)
          sheet.unmount()
          place.remove()
        },
      }),
    )
    sheet.mount(place)
  })
}
