/** Keeps the drawing of cut-out people away from the page's thread: a page gives its canvas and its frames away. */
import { CutOutPicture } from './CutOutPicture'
import { DrawingFailure } from './webGl'

export type DrawingRequest =
  | { type: 'start'; canvas: OffscreenCanvas; mixed: boolean }
  | { type: 'frames'; frames: ReadableStream<VideoFrame> }
  | { type: 'background'; picture: VideoFrame }
  | { type: 'size'; width: number; height: number }
  | { type: 'show'; shown: boolean }
  | { type: 'end' }

/** The drawing couldn't start; without `context` there is no WebGL. */
export interface DrawingRefusal {
  context: boolean
  message: string
}

let canvas: OffscreenCanvas
let picture: CutOutPicture | undefined
let reader: ReadableStreamDefaultReader<VideoFrame> | undefined
let shown = true
let hasFrame = false

addEventListener('message', ({ data }: MessageEvent<DrawingRequest>) => {
  if (data.type === 'start') start(data.canvas, data.mixed)
  else if (data.type === 'frames') void read(data.frames)
  else if (data.type === 'background') {
    picture?.setBackground(data.picture)
    data.picture.close()
    draw()
  } else if (data.type === 'size') {
    resize(data.width, data.height)
  } else if (data.type === 'show') {
    shown = data.shown
    if (!shown) picture?.clear()
  } else void end()
})

function start(given: OffscreenCanvas, mixed: boolean) {
  canvas = given
  const build = () => {
    try {
      picture = new CutOutPicture(canvas, mixed)
    } catch (error) {
      if (!(error instanceof DrawingFailure)) throw error
      postMessage({ context: error.context, message: error.message } satisfies DrawingRefusal)
    }
  }
  canvas.addEventListener('webglcontextlost', (event) => {
    event.preventDefault() // else it never comes back
    picture = undefined
  })
  canvas.addEventListener('webglcontextrestored', build)
  build()
}

function resize(width: number, height: number) {
  if (canvas.width === width && canvas.height === height) return // setting a size clears the canvas
  Object.assign(canvas, { width, height })
  draw()
}

/** Shows frames until the track ends or another one takes its place. */
async function read(frames: ReadableStream<VideoFrame>) {
  const previous = reader
  const own = frames.getReader()
  reader = own
  await previous?.cancel()
  for (;;) {
    const { value: frame } = await own.read()
    if (!frame) return
    if (shown && own === reader) {
      picture?.setFrame(frame)
      hasFrame = true
      draw()
    }
    frame.close()
  }
}

function draw() {
  if (shown && hasFrame) picture?.draw()
}

async function end() {
  await reader?.cancel()
  close()
}
