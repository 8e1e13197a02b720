import type { Meeting } from '@/blocks/meetings/context'
import { requestEntry, type WayIn } from '@/blocks/meetings/entry'
import type { Participants } from '@/blocks/pickers/participants'
import { request } from '@/common/helper'
import { readItems, type FlightRecord } from './record'

/** The check of a site over the video. The platform makes it; its status is that of its meeting. */
export interface RemoteCheck extends FlightRecord, Partial<Participants> {
  status: string
  roomNum: string
  roomName: string
  createUser: string
  createUserName?: string
  remarks?: string
  /** What the platform has made of the participants' opinions. */
  vidoeOption?: string
  evMap?: object
}

export const api = 'flight/flightvideoonline/'

export const askOwn = ({ videoOnlineId: id }: Meeting) => request<RemoteCheck | null>(`${api}detail`, { id })

export function prepare(record: RemoteCheck): void {
  readItems(record)
  record.evMap ??= {}
}

const wayIn = (path: 'videoStart' | 'IntoVideoStart'): WayIn => ({
  ask: ({ videoOnlineId: id, roomNum }) => requestEntry(`${api}${path}`, { id, roomNum }),
  askOwn,
  room: 'pages/apps/flight/video/flight_liveroom',
})

export const creatorsWayIn = wayIn('videoStart')
export const participantsWayIn = wayIn('IntoVideoStart')
