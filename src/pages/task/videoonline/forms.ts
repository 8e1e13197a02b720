import type { RoomForm } from '@/features/meeting-room/form'

/** The form that each kind of meeting has in its room, by the meeting's `checkType`. */
export const forms: Partial<Record<string, RoomForm>> = {}
