/** A picture that moves and a tone, for who has no camera or wants none. */

const FRAME_RATE = 20
const [WIDTH, HEIGHT] = [640, 480]

interface Options {
  /** The picture stands above the mask that cuts a person out of it. */
  packed?: boolean
  hue?: number
  /** Of the full size, which a busy machine may not manage to send. */
  scale?: number
}

export interface Sample {
  stream: MediaStream
  stop: () => void
}

function drawScene(pen: CanvasRenderingContext2D, time: number, hue: number) {
  pen.fillStyle = `hsl(${hue} 60% 30%)`
  pen.fillRect(0, 0, WIDTH, HEIGHT)
  pen.fillStyle = `hsl(${hue + 60} 80% 65%)`
  const x = WIDTH / 2 + Math.sin(time / 500) * 160
  pen.beginPath()
  pen.arc(x, HEIGHT / 2, 110, 0, 7)
  pen.fill()
  pen.fillStyle = 'white'
  pen.font = '48px sans-serif'
  pen.fillText((time / 1000).toFixed(1), 24, 60)
}

/** The shape of the person: white stays, black is cut away. */
function drawMask(pen: CanvasRenderingContext2D) {
  pen.fillStyle = 'black'
  pen.fillRect(0, HEIGHT, WIDTH, HEIGHT)
  pen.fillStyle = 'white'
  pen.beginPath()
  pen.arc(WIDTH / 2, HEIGHT * 1.5, 200, 0, 7)
  pen.fill()
}

export function movingPicture({ packed = false, hue = 200, scale = 1 }: Options = {}): Sample {
  const canvas = document.createElement('canvas')
  canvas.width = WIDTH * scale
  canvas.height = (packed ? HEIGHT * 2 : HEIGHT) * scale
  const pen = canvas.getContext('2d')!
  pen.scale(scale, scale)
  const draw = () => {
    drawScene(pen, performance.now(), hue)
    if (packed) drawMask(pen)
  }
  draw()
  const timer = setInterval(draw, 1000 / FRAME_RATE)
  const stream = canvas.captureStream(FRAME_RATE)
  return {
    stream,
    stop() {
      clearInterval(timer)
      for (const track of stream.getTracks()) track.stop()
    },
  }
}

export function tone(frequency = 440): Sample {
  const context = new AudioContext()
  const source = new OscillatorNode(context, { frequency })
  const quiet = new GainNode(context, { gain: 0.3 })
  const end = context.createMediaStreamDestination()
  source.connect(quiet).connect(end)
  source.start()
  return { stream: end.stream, stop: () => void context.close() }
}

export function pictureWithTone(options?: Options): Sample {
  const [picture, sound] = [movingPicture(options), tone()]
  return {
    stream: new MediaStream([...picture.stream.getTracks(), ...sound.stream.getTracks()]),
    stop() {
      picture.stop()
      sound.stop()
    },
  }
}
