import type { EventHandlers } from '../chromium/protocol'
import { ANSWER_LINE, placeAnswer, STANDSTILL_SCRIPT } from '../inside/standstill'
import { pack } from '../inside/values'
import type { WebContents } from './webContents'

/** Answers the synchronous requests of a page, which stands still until then. */
export class StandstillAnswers {
  private scriptId = ''
  private breakpointId = ''

  constructor(private readonly contents: WebContents) {}

  readonly handlers: EventHandlers = {
    'Debugger.scriptParsed': ({ url, scriptId, executionContextAuxData }) => {
      if (url !== STANDSTILL_SCRIPT) return
      const { type, frameId } = executionContextAuxData as { type: string; frameId: string }
      if (type === 'isolated' && frameId === this.contents.page.targetId) this.scriptId = scriptId
    },
  }

  /**
   * Both commands go at once: when the host leads the page elsewhere because of the question, Chromium holds back what comes
   * after that until the page has gone, and a page that stands still can't go.
   */
  async give(id: number, value: unknown): Promise<void> {
    const { page } = this.contents
    const location = { scriptId: this.scriptId, lineNumber: ANSWER_LINE }
    const condition = placeAnswer(id, pack(value))
    // the last answer goes only now: taken away at once, it could be gone before the page has seen it
    const removed = this.breakpointId && page.sendNow('Debugger.removeBreakpoint', { breakpointId: this.breakpointId })
    const placed = page.sendNow('Debugger.setBreakpoint', { location, condition })
    try {
      const [{ breakpointId }] = await Promise.all([placed, removed])
      this.breakpointId = breakpointId
    } catch (error) {
      if (!this.contents.isDestroyed()) console.error('A page waits in vain for an answer:', error)
    }
  }
}
