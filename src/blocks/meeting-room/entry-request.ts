import '@/platform/storage'

/** The paths on which the platform gives somebody a room. The room server repeats these and no others. */
export type EntryPath =
  | 'orvex/videoonline/start'
  | 'wh/orvex/videoonline/into-wh-chatroom'
  | 'flight/flightvideoonline/videoStart'
  | 'flight/flightvideoonline/IntoVideoStart'
  | 'blade-desk/process/departaccept/detailByVideo'

/** The request that has brought the credentials for a room. */
export interface EntryRequest {
  path: EntryPath
  data: Record<string, string | number | undefined>
}

declare module '@/platform/storage' {
  interface Stored {
    TEMP_ROOM_ASKED: EntryRequest
  }
}
