/** Big enough to recognise a defect on site, small enough for five others and a weak signal. */
const picture: MediaTrackConstraints = {
  width: { ideal: 640 },
  height: { ideal: 480 },
  frameRate: { ideal: 15, max: 20 },
}

/** Microphone and camera, or what of them there is and the user allows. */
export async function openDevices(): Promise<MediaStream> {
  const video = { ...picture, facingMode: 'user' }
  for (const wanted of [{ audio: true, video }, { audio: true }, { video }]) {
    try {
      return await navigator.mediaDevices.getUserMedia(wanted)
    } catch {
      // Without the one, the other may still work.
    }
  }
  return new MediaStream()
}

/**
 * Opens the camera on the other side of the phone, or the next one of a computer. Many phones open only one at a
 * time, so the present one is closed first; it comes back when the other doesn't open.
 */
export async function openOtherCamera(present?: MediaStreamTrack): Promise<MediaStreamTrack | undefined> {
  const choices = present ? [await otherThan(present), { deviceId: present.getSettings().deviceId }] : [{}]
  present?.stop()
  for (const choice of choices) {
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ video: { ...picture, ...choice } })
      return stream.getVideoTracks()[0]
    } catch {
      // The next choice is the camera that worked before.
    }
  }
  return undefined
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
