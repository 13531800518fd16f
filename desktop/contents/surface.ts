import { nativeTheme } from '../system/nativeTheme'
import type { Page } from './page'

/** What a page is given to appear in: size, zoom, what lies behind it, and the colours that the person prefers. */
export class Surface {
  private size = { width: 800, height: 600 }

  constructor(
    private readonly page: () => Page,
    private zoom: number,
    private transparent: boolean,
  ) {}

  /** For a page that is being made. */
  apply = (): Promise<unknown>[] => [this.applySize(), this.applyBackground(), this.applyTheme()]

  setSize(width: number, height: number): void {
    this.size = { width, height }
    this.change(() => this.applySize())
  }

  setTransparent(transparent: boolean): void {
    this.transparent = transparent
    this.change(() => this.applyBackground())
  }

  get zoomFactor(): number {
    return this.zoom
  }

  set zoomFactor(factor: number) {
    this.zoom = factor
    this.change(() => this.applySize())
  }

  /** After a change of the theme. */
  updateTheme(): void {
    this.change(() => this.applyTheme())
  }

  private change(apply: () => Promise<unknown>): void {
    // a page that isn't there yet is given all of this when it is made; one that closes needs nothing
    if (this.page().targetId) apply().catch(() => {})
  }

  /** Fewer, larger pixels: exactly what a browser's zoom does. */
  private applySize(): Promise<unknown> {
    const scaled = (length: number): number => Math.max(1, Math.round(length / this.zoom))
    return this.page().sendNow('Emulation.setDeviceMetricsOverride', {
      width: scaled(this.size.width),
      height: scaled(this.size.height),
      deviceScaleFactor: this.zoom,
      mobile: false,
    })
  }

  private applyTheme(): Promise<unknown> {
    const value = nativeTheme.shouldUseDarkColors ? 'dark' : 'light'
    return this.page().sendNow('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })
  }

  private applyBackground(): Promise<unknown> {
    const color = this.transparent ? { r: 0, g: 0, b: 0, a: 0 } : undefined
    return this.page().sendNow('Emulation.setDefaultBackgroundColorOverride', { color })
  }
}
