/*
 * Turns what the bridge world of a page says through its binding into host events, state changes
 * and answers. Each payload is unpacked; messages of inner frames go to innerFrames, a "hello"
 * sets up the frame of a new document, and the rest is sorted by type. Questions are answered in
 * two ways: through StandstillAnswers when the page stands still, else by a message to the world
 * that asked. The "hello" has to come first, since the number it leaves in state.bridgeWorld
 * decides whether later messages still belong to the current document.
 */
import type { EventHandlers, Protocol } from '../chromium/protocol'
import type { KeyInput, SentMessage } from '../inside/parameters'
import { unpack } from '../inside/values'
import { shellEvent } from '../shellObject'
import { contextMenuParameters } from './contextMenu'
import { askListeners, deliverMessage, type Reply } from './messages'
import type { Page } from './page'
import type { PageState } from './pageState'
import { StandstillAnswers } from './standstillAnswers'
import type { WebContents } from './webContents'
import { WebFrameMain } from './webFrameMain'

/** What the bridge world of the page tells and asks. */
export function receivePageMessages(contents: WebContents, state: PageState): EventHandlers {
  const { page } = contents
  const standstill = new StandstillAnswers(contents)

  const receive = (message: SentMessage, world: number): void => {
    // a message of a document that is gone has no frame any more
    const frame = world === state.bridgeWorld ? contents.mainFrame : null
    // A message carries the address of its document, so the frame is brought up to date before the
    // host's listeners look at it.
    if (frame) frame.url = message.url
    switch (message.type) {
      case 'send':
        return void deliverMessage(contents, frame, message)
      case 'sync':
        return void askListeners(contents, frame, message).then((value) => standstill.give(message.id, value))
      case 'key':
        // Without an id the page doesn't wait, so the host is merely told. With one it stands
        // still until it learns whether the key is kept from it.
        if (message.id === undefined) return tellInput(contents, message)
        return void standstill.give(message.id, isKeptFromPage(contents, message.input))
      case 'invoke':
        return void deliverMessage(contents, frame, message).then((reply) => answer(world, message.id, reply))
      case 'permission':
        return void contents.session.permissions
          .ask(contents, message)
          .then((value) => answer(world, message.id, { type: 'answer', value }))
      default:
        return reportState(contents, state, message)
    }
  }

  // The reply goes to the world that asked, not to state.bridgeWorld, which may belong to a newer
  // document by now. Without a reply nothing is sent.
  const answer = async (world: number, id: number, reply: Reply | undefined): Promise<void> => {
    if (reply) await page.deliver(world, { ...reply, id })
  }

  const endPause = async ({ callFrames }: Protocol.Debugger.pausedPayload): Promise<void> => {
    if (!(await isDebuggerStatement(page, callFrames[0]))) return
    await page.sendNow('Debugger.resume').catch(() => {}) // closed while it waited
  }

  return {
    ...standstill.handlers,
    'Runtime.bindingCalled': ({ payload, executionContextId }) => {
      const message = unpack(payload) as SentMessage
      if (!message.isMainFrame) void contents.innerFrames.receive(message, executionContextId)
      else if (message.type === 'hello') {
        // The number must be stored before introduceBridge below, which sends to state.bridgeWorld
        // and drops its messages while that is 0.
        state.bridgeWorld = executionContextId
        const frame = new WebFrameMain(contents, message.url)
        // The origin is written to whatever frame is current when Chromium tells of the page's own
        // world, which may be before this hello. Without the copy the new frame would lose it.
        frame.innerOrigin = contents.mainFrame.innerOrigin
        contents.replaceFrame(frame)
        contents.introduceBridge()
      } else receive(message, executionContextId)
    },
    // beside the queue of events: the host may take its time to answer
    'Debugger.paused': (pause) => void endPause(pause),
  }
}

/** As in the real shell, "input-event" tells nothing of frames; the two events that come before it tell of all. */
export function tellInput(contents: WebContents, message: SentMessage): void {
  if (message.type === 'key') tellKey(contents, message.input)
  if (message.type !== 'input') return
  const type = message.kind
  const { clickCount } = contents.state
  // The count comes from the viewer's last press: the second press of a double click is told with
  // clickCount 2.
  if (type === 'mouseDown') contents.emit('before-mouse-event', shellEvent(), { type, clickCount })
  if (message.isMainFrame) contents.emit('input-event', shellEvent(), { type })
}

function tellKey(contents: WebContents, input: KeyInput): void {
  if (isKeptFromPage(contents, input)) console.warn(`The stand-in can't keep the key "${input.key}" from the page`)
}

function isKeptFromPage(contents: WebContents, input: KeyInput): boolean {
  // Listeners run during emit, so their preventDefault shows right after it. One that prevents
  // later, after waiting for something, is not heard.
  const event = shellEvent()
  contents.emit('before-input-event', event, input)
  return event.defaultPrevented
}

/**
 * A `debugger` statement in a page must hold nobody up. Any other pause belongs to somebody who examines the page with a
 * tool.
 */
async function isDebuggerStatement(page: Page, frame: Protocol.Debugger.CallFrame | undefined): Promise<boolean> {
  if (!frame) return false
  const { scriptId, lineNumber, columnNumber = 0 } = frame.location
  // no answer: the page is closing
  const script = await page.sendNow('Debugger.getScriptSource', { scriptId }).catch(() => undefined)
  // A missing script or line gives false, so the pause is left alone.
  return script?.scriptSource.split('\n')[lineNumber]?.startsWith('debugger', columnNumber) ?? false
}

function reportState(contents: WebContents, state: PageState, message: SentMessage): void {
  switch (message.type) {
    case 'title':
      state.title = message.title
      // The last value tells whether the title was set by the page: false for an empty one.
      contents.emit('page-title-updated', shellEvent(), message.title, message.title !== '')
      return
    case 'icons':
      contents.emit('page-favicon-updated', shellEvent(), message.icons)
      return
    case 'full-screen':
      contents.emit(message.entered ? 'enter-html-full-screen' : 'leave-html-full-screen')
      return
    case 'input':
      return tellInput(contents, message)
    case 'pointer':
      state.pointer = { cursor: message.cursor, dragsWindow: message.dragsWindow }
      contents.emit('cursor-changed', shellEvent(), message.cursor)
      return
    case 'link-target':
      contents.emit('update-target-url', shellEvent(), message.url)
      return
    case 'zoom':
      contents.setZoomFactor(message.factor)
      return
    case 'preload-error':
      contents.emit('preload-error', shellEvent(), contents.bridgeScript, message.error)
      return
    case 'context-menu':
      contents.emit('context-menu', shellEvent(), contextMenuParameters(contents, message.details))
  }
}
