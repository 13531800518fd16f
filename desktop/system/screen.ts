import type { Display, Point, Rectangle, Size } from 'electron'
import { shellEvent, ShellObject } from '../shellObject'

const TASK_BAR_HEIGHT = 40

/** One display. Whoever looks at the application through the viewer brings its size. */
class Screen extends ShellObject {
  private size = { width: 1920, height: 1080 }
  cursor: Point = { x: 960, y: 540 }

  setSize({ width, height }: Size): void {
    if (width === this.size.width && height === this.size.height) return
    this.size = { width, height }
    this.emit('display-metrics-changed', shellEvent(), this.getPrimaryDisplay(), ['bounds', 'workArea'])
  }

  getPrimaryDisplay(): Partial<Display> & Pick<Display, 'workArea' | 'bounds' | 'id' | 'scaleFactor'> {
    const workArea = { x: 0, y: 0, width: this.size.width, height: this.size.height - TASK_BAR_HEIGHT }
    return {
      id: 1,
      label: 'Stand-in',
      bounds: { x: 0, y: 0, ...this.size },
      size: this.size,
      workArea,
      workAreaSize: { width: workArea.width, height: workArea.height },
      scaleFactor: 1,
      rotation: 0,
      internal: true,
      detected: true,
      touchSupport: 'unavailable',
    }
  }

  getAllDisplays = () => [this.getPrimaryDisplay()]
  getDisplayMatching = (_area: Rectangle) => this.getPrimaryDisplay()
  getDisplayNearestPoint = (_point: Point) => this.getPrimaryDisplay()
  getCursorScreenPoint = (): Point => this.cursor
}

export const screen = new Screen()
export const workArea = (): Rectangle => screen.getPrimaryDisplay().workArea
