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

  async give(id: number, value: unknown): Promise<void> {
    const { page } = this.contents
    const location = { scriptId: this.scriptId, lineNumber: ANSWER_LINE }
    const condition = placeAnswer(id, pack(value))
    try {
      // the last answer goes only now: taken away at once, it could be gone before the page has seen it
      if (this.breakpointId) await page.sendNow('Debugger.removeBreakpoint', { breakpointId: this.breakpointId })
      this.breakpointId = (await page.sendNow('Debugger.setBreakpoint', { location, condition })).breakpointId
    } catch (error) {
      if (!this.contents.isDestroyed()) console.error('A page waits in vain for an answer:', error)
    }
  }
}
