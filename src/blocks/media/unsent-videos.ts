import { getToday } from '@/common/dates'
import { readFile } from '@/platform/file-store'
import { getStorage, setStorage } from '@/platform/storage'
import type { FormCapture } from './form-captures'
import type { MediaRecord } from './records'

declare module '@/platform/storage' {
  interface Stored {
    /** What was filmed for a form today and has not reached it. */
    unsentVideos: MediaRecord[]
  }
}

/** Those of earlier days stay among the user's own videos, but are no evidence of today's work. */
const ofToday = () =>
  (getStorage('unsentVideos') || []).filter(({ collectTime }) => collectTime.startsWith(getToday()))

export function noteUnsent(record: MediaRecord): void {
  setStorage('unsentVideos', [...ofToday(), record])
}

export function forgetUnsent({ id }: MediaRecord): void {
  setStorage(
    'unsentVideos',
    ofToday().filter((record) => record.id !== id),
  )
}

/** What this user has filmed for a field of this name in this project, also before the app was closed. */
export function unsentVideos(title: string, projectId: string): MediaRecord[] {
  const userId = getStorage('user_id')
  return ofToday().filter(
    (one) => one.userId === userId && one.title === title && one.projectId === projectId,
  )
}

export async function captureOf(record: MediaRecord): Promise<FormCapture | undefined> {
  const file = await readFile(record.localPath)
  return file && { record, file, isKept: true }
}
