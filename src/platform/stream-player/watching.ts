/** Whether its user has stopped a video; one whose first picture hasn't come counts as paused, too. */
export const isPaused = (video: HTMLVideoElement) =>
  video.paused && !video.ended && video.readyState > video.HAVE_NOTHING

/** The clock of a live picture goes on when nothing more comes; this number doesn't. */
export const picturesShown = (video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames
