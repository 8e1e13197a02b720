import type { Platform } from '../../machinery/platform'

const cards = [
  ['宋长河', '110105199003078270'],
  ['韩立冬', '11010519491231002X'],
]

/** Nothing is really read: each photo is the next of a few cards, and a file that is no picture is none. */
export default function idCards(platform: Platform): void {
  let read = 0
  platform.on('POST', 'blade-desk/process/specialreport/tool/ocr-idcard', ({ file }) => {
    if (!file?.type.startsWith('image/')) return Response.json({ success: true, data: { result: 'fail' } })
    const [name, id_card] = cards[read++ % cards.length]
    return Response.json({ success: true, data: { result: 'ok', name, id_card } })
  })
}
