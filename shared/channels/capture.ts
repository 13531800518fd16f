import type { Rectangle } from './floatingBall'

export interface CaptureDisplay extends Rectangle {
  id: number
  /** Device pixels for each logical pixel. */
  scaleFactor: number
}
export interface CaptureAskOptions {
  type: 'OPERATION_ASK' | 'OPERATION_OCR' | 'OPERATION_TRANSLATE' | 'OPERATION_ANALYSIS' | 'OPERATION_CLIENT'
  /** The prompt of an "OPERATION_CLIENT". */
  data?: string
}

/** The capture page tells its window what the user did with the frozen display. */
export interface CaptureNotices {
  'capture:ready': () => void
  /** The picture of this pass is there: its window may show. */
  'capture:drawn': (pass: number) => void
  'capture:copy': (image: Uint8Array, bounds: unknown) => void
  'capture:save': (image: Uint8Array, bounds: unknown, extra?: unknown) => void
  'capture:ask': (image: Uint8Array, bounds: unknown, options: CaptureAskOptions) => void
  'capture:cancel': () => void
}
/** The capture bridge's `on` takes these names without the part before the colon. */
export interface CapturePushes {
  /** The capture has ended: nothing of it is to stay. */
  'capture:reset': () => void
  'capture:image': (display: CaptureDisplay, pngDataUrl: string, pass: number) => void
}
