import { desktopCapturer, type Point, screen } from 'electron'
import type { CaptureDisplay } from '../../shared/channels/capture'
import { logger } from '../log/logger'
import { isOpenHarmony } from '../platform'
import { sourceOf } from './captureRules'

const toDataUrl = (png: Buffer): string => `data:image/png;base64,${png.toString('base64')}`

/** The display as it is now, in its own pixels: a PNG as a data address. */
export async function takePicture(display: CaptureDisplay): Promise<string> {
  if (isOpenHarmony) return takeByShell(display)
  try {
    return toDataUrl(await takeMonitorAt(middleOf(display)))
  } catch (error) {
    logger.info('Falling back to the screen sources of the shell:', error)
    return takeByShell(display)
  }
}

/** As the library counts: on Windows in real pixels, whatever the displays enlarge. */
function middleOf({ x, y, width, height }: CaptureDisplay): Point {
  const middle = { x: Math.floor(x + width / 2), y: Math.floor(y + height / 2) }
  return process.platform === 'win32' ? screen.dipToScreenPoint(middle) : middle
}

/** It isn't there on every system; where it's missing it is looked for only once. */
let library: Promise<typeof import('node-screenshots')> | undefined

/** Quicker than the shell's own way. */
export async function takeMonitorAt({ x, y }: Point): Promise<Buffer> {
  const { Monitor } = await (library ??= import('node-screenshots'))
  const monitor = Monitor.fromPoint(x, y)
  if (!monitor) throw new Error('No monitor is there')
  return (await monitor.captureImage()).toPng()
}

async function takeByShell(display: CaptureDisplay): Promise<string> {
  const { width, height, scaleFactor } = display
  const thumbnailSize = { width: Math.round(width * scaleFactor), height: Math.round(height * scaleFactor) }
  const source = sourceOf(await desktopCapturer.getSources({ types: ['screen'], thumbnailSize }), display)
  if (!source || source.thumbnail.isEmpty()) throw new Error("Can't find screen source")
  return toDataUrl(source.thumbnail.toPNG())
}
