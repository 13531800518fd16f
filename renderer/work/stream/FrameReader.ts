/*
 * Turns the raw frames of one stream into task events and adds what depends on earlier frames. A
 * frame is parsed as JSON or kept as text, normalized and rid of surplus pings, and what is left
 * gets the frame's number. Ping count and error mark carry over from one frame to the next, so a
 * stream needs a reader of its own and its frames in order.
 */
import { asItCame } from '../../../shared/nulls'
import { asFields, firstText, getStageIntro, parseJson } from '../../conversation'
import { errorTextOf, normalizeTaskFrame, parseTaskFrame, type TaskHelperEvent } from './taskEvents'

const MARKER = '[error]'
/** Of a row of pings only this one is told: enough to know that the task lives. */
const TOLD_PING = 3
const INTRODUCING = ['message', 'reasoning', 'tool']

interface Frame {
  event: string
  data: string
  id?: string
}

/** Reads the frames of one stream; what a frame means may hang on those before it. */
export class FrameReader {
  private frames = 0
  private pings = 0
  private isMarked = false

  read({ event, data, id }: Frame): TaskHelperEvent[] {
    const frameId = ++this.frames
    const frame = parseJson(data) ?? data
    const events = this.thinPings(this.eventsOf(event, frame))
    // Set after eventsOf has run, which still has to see the mark of the frame before.
    this.isMarked = data === MARKER
    return events.map((told, eventIndex) => ({ ...told, frameId, ...(id && { eventId: id, eventIndex }) }))
  }

  private eventsOf(eventName: string, frame: unknown): TaskHelperEvent[] {
    const fields = asFields(frame)
    // Right after the marker any `code` makes an error, also one like 123 that lies outside the
    // known range.
    if (this.isMarked && fields && 'code' in asItCame(fields)) {
      return [{ type: 'error', reason: firstText(fields.code), content: errorTextOf(fields), raw: frame }]
    }
    const events = normalizeTaskFrame(eventName, frame)
    const parsed = parseTaskFrame(eventName, frame)
    const metadata = asFields(asFields(parsed?.data)?.metadata)
    const introduces = INTRODUCING.includes(parsed?.type ?? '') && getStageIntro(metadata)
    // An error isn't preceded by a stage, even if its metadata names one.
    if (!introduces || events.some(({ type }) => type === 'error')) return events
    return [{ type: 'stage_intro', metadata, raw: frame }, ...events]
  }

  private thinPings(events: TaskHelperEvent[]): TaskHelperEvent[] {
    const ping = events.find(({ type }) => type === 'ping')
    // Any frame without a ping sets the count back, also one that yields no event.
    this.pings = ping ? this.pings + 1 : 0
    if (!ping) return events
    return this.pings === TOLD_PING ? [ping] : []
  }
}
