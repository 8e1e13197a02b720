/** Whether its user has stopped a video; one whose first picture hasn't come counts as paused, too. */
export const isPaused = (video: HTMLVideoElement) =>
  video.paused && !video.ended && video.readyState > video.HAVE_NOTHING

/**
 * Gives a function that tells at each look whether a new picture has come since the last one. iPhones count no live
 * pictures in `getVideoPlaybackQuality`, and the clock of these goes on when nothing more comes.
 */
export function watchPictures(video: HTMLVideoElement): () => boolean {
  let [latest, seen, question] = [0, 0, 0]
  return () => {
    if ('requestVideoFrameCallback' in video) {
      // Asked anew each time: the element may have another source by now.
      video.cancelVideoFrameCallback(question)
      question = video.requestVideoFrameCallback(() => latest++)
    } else {
      // Before iOS 15.4 there is only the clock: a live picture that freezes isn't noticed, and none is called broken.
      latest = (video as HTMLVideoElement).currentTime
    }
    const isNew = latest !== seen
    seen = latest
    return isNew
  }
}
