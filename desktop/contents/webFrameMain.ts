import { ShellObject } from '../shellObject'
import type { WebContents } from './webContents'

let lastId = 0

/** A frame. A new document of the page is a new main frame, so that a late message can't pass for the new one's. */
export class WebFrameMain extends ShellObject {
  readonly routingId = ++lastId
  readonly frameTreeNodeId = this.routingId
  readonly processId = 1
  readonly osProcessId = 0
  readonly name = ''
  /** Those directly in it. */
  readonly frames: WebFrameMain[] = []
  detached = false
  /** Of a frame within the page, and of an empty document: their addresses don't always tell it. */
  innerOrigin = 'null'

  constructor(
    private readonly contents: WebContents,
    public url = '',
    readonly parent: WebFrameMain | null = null,
  ) {
    super()
  }

  get top(): WebFrameMain {
    return this.parent?.top ?? this
  }

  get framesInSubtree(): WebFrameMain[] {
    return [this, ...this.frames.flatMap((frame) => frame.framesInSubtree)]
  }

  get origin(): string {
    if (this.parent || this.url === 'about:blank') return this.innerOrigin
    if (this.url.startsWith('file:')) return 'file://'
    return URL.canParse(this.url) ? new URL(this.url).origin : 'null'
  }

  isDestroyed(): boolean {
    return this.detached
  }

  send(channel: string, ...values: unknown[]): void {
    this.contents.send(channel, ...values)
  }

  executeJavaScript(code: string, userGesture?: boolean): Promise<unknown> {
    return this.contents.executeJavaScript(code, userGesture)
  }
}
