import { shallowRef } from 'vue'
import { latest, request, RequestFailure } from '@/common/helper'
import { roomService } from '@/common/settings'
import { getStorage } from '@/platform/storage'
import type { Source } from '@/platform/stream-player/stream'
import { api } from './camera'

/** What the player is given: a source, or the reason why there is none. */
interface Stream {
  src?: Source
  trouble?: { text: string; retryable?: boolean }
}

const failed = { text: '视频地址获取失败', retryable: true }

/** The stream of one camera. Every question ends the former stream at once: no picture plays under another range. */
export function useStream(path: 'getPreviewURLs' | 'getPlaybackURLs', cameraIndexCode: string) {
  const stream = shallowRef<Stream>({})
  const newest = latest()

  async function find(range: object): Promise<Stream> {
    if (!cameraIndexCode) return { trouble: { text: '请从视频监控列表选择摄像头' } }
    const asked = { path: api + path, data: { cameraIndexCode, protocol: 'rtsp', ...range } }
    const address = await request(asked.path, asked.data)
    if (!address || typeof address !== 'string') return { trouble: failed }
    if (/^https?:/i.test(address)) return { src: address }
    // What only a media server can open, this phone forgets: the room server asks for it again.
    return { src: { service: roomService, entry: () => ({ token: getStorage('access_token'), asked }) } }
  }

  async function show(coming: Promise<Stream>): Promise<void> {
    stream.value = {}
    try {
      stream.value = await newest(coming)
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (error.kind !== 'overtaken') stream.value = { trouble: failed }
    }
  }

  return {
    stream,
    ask: (range: { beginTime?: string; endTime?: string } = {}) => show(find(range)),
    refuse: (text: string) => show(Promise.resolve({ trouble: { text } })),
  }
}
