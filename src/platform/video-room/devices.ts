/** Big enough to recognise a defect on site, small enough for five others and a weak signal. */
const picture: MediaTrackConstraints = {
  width: { ideal: 640 },
  height: { ideal: 480 },
  frameRate: { ideal: 15, max: 20 },
}

export const kinds = ['audio', 'video'] as const

const liveTrack = (stream: MediaStream, kind: string) =>
  stream.getTracks().find((track) => track.kind === kind && track.readyState === 'live')

/** During a call an iPhone leaves microphone and camera on, and mutes them. */
export const isSending = (stream: MediaStream, kind: string) => liveTrack(stream, kind)?.muted === false

/** What of microphone and camera is not on, as far as there is one and the user allows it. */
export async function openDevices(present: MediaStream): Promise<MediaStreamTrack[]> {
  const off = kinds.filter((kind) => !liveTrack(present, kind))
  const [usual] = present.getVideoTracks()
  const camera = usual?.getConstraints() ?? { ...picture, facingMode: 'user' }
  // Together they need only one question to the user; without the one, the other may still work.
  for (const wanted of new Set([off.join(), ...off])) {
    const opened = await open({ audio: wanted.includes('audio'), video: wanted.includes('video') && camera })
    if (opened.length) return opened
  }
  return []
}

/**
 * Opens the camera on the other side of the phone, or the next one of a computer. Many phones open only one at a
 * time, so the present one is closed first; it comes back when the other doesn't open.
 */
export async function openOtherCamera(present?: MediaStreamTrack): Promise<MediaStreamTrack[]> {
  const choices = present ? [await otherThan(present), { deviceId: present.getSettings().deviceId }] : [{}]
  present?.stop()
  for (const choice of choices) {
    const opened = await open({ video: { ...picture, ...choice } })
    if (opened.length) return opened
  }
  return []
}

async function open(wanted: MediaStreamConstraints): Promise<MediaStreamTrack[]> {
  try {
    return (await navigator.mediaDevices.getUserMedia(wanted)).getTracks()
  } catch {
    return []
  }
}

async function otherThan(present: MediaStreamTrack): Promise<MediaTrackConstraints> {
  const { facingMode, deviceId } = present.getSettings()
  if (facingMode) return { facingMode: facingMode === 'user' ? 'environment' : 'user' }
  const cameras = (await navigator.mediaDevices.enumerateDevices()).filter(
    ({ kind }) => kind === 'videoinput',
  )
  const next = cameras.findIndex((camera) => camera.deviceId === deviceId) + 1
  return { deviceId: { exact: cameras[next % cameras.length]?.deviceId ?? deviceId ?? '' } }
}
