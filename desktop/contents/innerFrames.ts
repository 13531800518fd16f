import { browser } from '../chromium/browser'
import { handleEvent, type Command, type EventHandlers, type Parameters } from '../chromium/protocol'
import { BRIDGE_WORLD, bindingName, type SentMessage } from '../inside/parameters'
import { unpack } from '../inside/values'
import { shellEvent } from '../shellObject'
import type { PageScript } from './page'
import { tellInput } from './pageMessages'
import type { WebContents } from './webContents'
import { WebFrameMain } from './webFrameMain'

/**
 * Each frame that gets a process of its own waits until it is prepared. Workers and worklets wait, too, also where the
 * filter doesn't name them: then nobody hears of them, and they wait for ever.
 */
export const AWAIT_FRAMES: Parameters<'Target.setAutoAttach'> = {
  autoAttach: true,
  waitForDebuggerOnStart: true,
  flatten: true,
  filter: [{ type: 'iframe' }, { type: 'worker' }, { type: 'worklet' }],
}

/**
 * The frames within a page. Most share its process and its events. A web page inside a page that runs from a file has a
 * process of its own, about which Chromium tells in a session of its own.
 */
export class InnerFrames {
  /** By Chromium's ids. */
  private readonly frames = new Map<string, WebFrameMain>()

  /** @param shared hears the events of every frame, in whichever process it runs. */
  constructor(
    private readonly contents: WebContents,
    private readonly scripts: () => PageScript[],
    private readonly shared: EventHandlers,
  ) {}

  has = (frameId: string): boolean => frameId === this.contents.page.targetId || this.frames.has(frameId)

  /** The main frame, too. One that isn't known counts as an empty frame in the page. */
  find(frameId: string | undefined): WebFrameMain {
    const { mainFrame, page } = this.contents
    if (frameId === page.targetId) return mainFrame
    return this.frames.get(frameId ?? '') ?? new WebFrameMain(this.contents, '', mainFrame)
  }

  readonly handlers: EventHandlers = {
    'Page.frameAttached': ({ frameId, parentFrameId }) => void this.add(frameId, parentFrameId),
    'Page.frameDetached': ({ frameId, reason }) => {
      // one that only moves to a process of its own stays where it is
      if (reason === 'remove') this.remove(frameId)
    },
    'Page.frameNavigated': ({ frame: { id, parentId, url, securityOrigin } }) => {
      if (!parentId) return this.frames.clear()
      Object.assign(this.add(id, parentId), {
        url,
        innerOrigin: URL.canParse(securityOrigin) ? securityOrigin : 'null',
      })
      this.contents.emit('did-frame-navigate', shellEvent(), url, 200, 'OK', false, 1, 0)
    },
    'Target.attachedToTarget': ({ sessionId, targetInfo }) => {
      if (targetInfo.type === 'iframe') return void this.prepare(sessionId)
      // those that a worker makes itself don't wait
      browser.send('Runtime.runIfWaitingForDebugger', {}, sessionId).catch(() => {})
    },
    'Target.detachedFromTarget': ({ sessionId }) => browser.forgetFrame(sessionId),
  }

  /** What the bridge world of a frame tells. It has no bridge script: there are only presses and wishes for permissions. */
  async receive(message: SentMessage, world: number, sessionId?: string): Promise<void> {
    const { contents } = this
    if (message.type !== 'permission') return tellInput(contents, message)
    const value = await contents.session.permissions.ask(contents, message)
    await contents.page.deliver(world, { type: 'answer', id: message.id, value }, sessionId)
  }

  private add(frameId: string, parentId: string): WebFrameMain {
    const known = this.frames.get(frameId)
    if (known) return known
    const parent = this.find(parentId)
    const frame = new WebFrameMain(this.contents, '', parent)
    this.frames.set(frameId, frame)
    parent.frames.push(frame)
    return frame
  }

  private remove(frameId: string): void {
    const frame = this.frames.get(frameId)
    if (!frame?.parent) return
    frame.parent.frames.splice(frame.parent.frames.indexOf(frame), 1)
    const gone = frame.framesInSubtree
    for (const [id, known] of this.frames) if (gone.includes(known)) this.frames.delete(id)
  }

  private async prepare(sessionId: string): Promise<void> {
    const own: EventHandlers = {
      'Runtime.bindingCalled': ({ payload, executionContextId }) =>
        void this.receive(unpack(payload) as SentMessage, executionContextId, sessionId),
    }
    await browser.listen(sessionId, (name, details) => {
      if (this.contents.isDestroyed()) return browser.forgetFrame(sessionId)
      for (const handlers of [this.handlers, this.shared, own]) handleEvent(handlers, name, details)
    })
    // the frame may be removed at any time
    const tell = <C extends Command>(command: C, parameters?: Parameters<C>): void =>
      void browser.send(command, parameters, sessionId).catch(() => {})
    tell('Page.enable')
    tell('Runtime.enable')
    tell('Log.enable')
    tell('Network.enable', { maxTotalBufferSize: 0, maxResourceBufferSize: 0 })
    tell('Runtime.addBinding', { name: bindingName(this.contents.page.secret), executionContextName: BRIDGE_WORLD })
    for (const script of this.scripts()) tell('Page.addScriptToEvaluateOnNewDocument', script)
    tell('Target.setAutoAttach', AWAIT_FRAMES)
    tell('Runtime.runIfWaitingForDebugger')
  }
}
