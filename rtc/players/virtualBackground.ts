export type VirtualBackground = HTMLImageElement | HTMLVideoElement

export const isVirtualBackground = (element: unknown): element is VirtualBackground =>
  element instanceof HTMLImageElement || element instanceof HTMLVideoElement

interface Follower {
  show: (picture: VideoFrame) => void
  fail: () => void
}

/** Hands over the pictures of a copy of the background: one of an image, each frame of a video. Answers its undo. */
export function followBackground(background: VirtualBackground, { show, fail }: Follower): () => void {
  if (background instanceof HTMLImageElement) {
    const image = new Image()
    image.crossOrigin = background.crossOrigin
    image.onload = () => show(new VideoFrame(image, { timestamp: 0 }))
    image.onerror = fail
    image.src = background.src
    return () => {
      image.onload = null
      image.onerror = null
    }
  }

  const video = document.createElement('video')
  Object.assign(video, { crossOrigin: background.crossOrigin, muted: true, loop: true, playsInline: true })
  video.onerror = fail
  let request = 0
  const awaitFrame = () => {
    request = video.requestVideoFrameCallback(() => {
      show(new VideoFrame(video))
      awaitFrame()
    })
  }
  awaitFrame()
  video.src = background.currentSrc || background.src
  // by call: what merely may start by itself is halted outside the page. A bad file comes as "error".
  video.play().catch(() => {})
  return () => {
    video.onerror = null
    video.cancelVideoFrameCallback(request)
    video.removeAttribute('src')
    video.load() // lets go of the file
  }
}
