import { shallowRef } from 'vue'
import { latest, request, RequestFailure } from '@/common/helper'
import { streamGateway } from '@/common/settings'
import { api } from './camera'
import { playableAddress } from './stream-address'

/** What the player is given: an address, or the reason why there is none. */
interface Stream {
  src: string
  trouble?: { text: string; retryable?: boolean }
}

const failed = { text: '视频地址获取失败', retryable: true }

/** The stream of one camera. Every question ends the former stream at once: no picture plays under another range. */
export function useStream(path: 'getPreviewURLs' | 'getPlaybackURLs', cameraIndexCode: string) {
  const stream = shallowRef<Stream>({ src: '' })
  const newest = latest()

  async function find(range: object): Promise<Stream> {
    if (!cameraIndexCode) return { src: '', trouble: { text: '请从视频监控列表选择摄像头' } }
    const address = await request(api + path, { cameraIndexCode, protocol: 'rtsp', ...range })
    if (!address || typeof address !== 'string') return { src: '', trouble: failed }
    const src = await playableAddress(address, streamGateway)
    return src ? { src } : { src: '', trouble: { text: '未配置视频网关，无法播放', retryable: true } }
  }

  async function show(coming: Promise<Stream>): Promise<void> {
    stream.value = { src: '' }
    try {
      stream.value = await newest(coming)
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (error.kind !== 'overtaken') stream.value = { src: '', trouble: failed }
    }
  }

  return {
    stream,
    ask: (range: { beginTime?: string; endTime?: string } = {}) => show(find(range)),
    refuse: (text: string) => show(Promise.resolve({ src: '', trouble: { text } })),
  }
}
