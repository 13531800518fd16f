/** Treats the frames of a camera away from the page's thread. */
import { BeautyPicture, type BeautyParams } from './BeautyPicture'

export type BeautyRequest =
  | { type: 'start'; input: ReadableStream<VideoFrame>; output: WritableStream<VideoFrame> }
  | { type: 'params'; params: BeautyParams }

let params: BeautyParams

addEventListener('message', ({ data }: MessageEvent<BeautyRequest>) => {
  if (data.type === 'params') params = data.params
  else void run(data.input, data.output)
})

const isIdle = () => Object.values(params).every((value) => value === 0)

/** Ends with either track, and tells the page, which ends the other one. */
async function run(input: ReadableStream<VideoFrame>, output: WritableStream<VideoFrame>) {
  const picture = createPicture()
  const treatment = new TransformStream<VideoFrame, VideoFrame>({
    transform(frame, controller) {
      if (!picture) return controller.enqueue(frame)
      if (!isIdle()) controller.enqueue(picture.treat(frame, params))
      frame.close()
    },
  })
  // a stopped track comes as a failure
  await input
    .pipeThrough(treatment)
    .pipeTo(output)
    .catch(() => {})
  postMessage('ended')
  close()
}

/** Without WebGL the picture stays as it is. */
function createPicture(): BeautyPicture | undefined {
  try {
    return new BeautyPicture()
  } catch (error) {
    console.warn('No beauty without WebGL', error)
    return undefined
  }
}
