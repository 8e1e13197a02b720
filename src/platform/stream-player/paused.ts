/** Before its first picture comes, a video that plays counts as paused, too. */
export const isPaused = (video: HTMLVideoElement) => video.paused && video.readyState > video.HAVE_NOTHING
