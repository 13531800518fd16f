import { atom, getDefaultStore } from 'jotai'
import { getSourceInfoApi, type Fields, firstText } from '../../conversation'
import { eventBus } from '../../shell/eventBus'
import { isSourceKind, type ReferenceSourceInfo } from './findCited'

/** The source in the dialog. */
export const sourceInfoAtom = atom<ReferenceSourceInfo | null>(null)
/** The memory that an answer cites, and the mark that was pressed. */
export const citedMemoryAtom = atom<{ memory: Fields; mark: HTMLElement } | null>(null)

/** Whoever opens a recording or a film wants to hear that. */
function silenceFor({ type }: ReferenceSourceInfo): void {
  if (type === 'audio' || type === 'video_subtitles') eventBus.emit('stopAudio')
}

/** Shows a source. What isn't known of it comes from the service, and only into the dialog that waits for it. */
export async function showSource(source: ReferenceSourceInfo): Promise<void> {
  const { get, set } = getDefaultStore()
  const shown: ReferenceSourceInfo = { ...source, failed: false }
  if (shown.info) silenceFor(shown)
  set(sourceInfoAtom, shown)
  if (shown.info) return
  const { qaItem, index } = shown
  const settle = (change: Partial<ReferenceSourceInfo>): void => {
    if (get(sourceInfoAtom) !== shown) return
    const known = { ...shown, ...change }
    if (known.info) silenceFor(known)
    set(sourceInfoAtom, known)
  }
  try {
    const details = await getSourceInfoApi({
      traceSource: firstText(qaItem.v2TraceSourceId),
      reply: qaItem.message,
      kickIdx: `[^${index}^]`,
      sid: firstText(qaItem.sid),
    })
    if (!details || !isSourceKind(details.type)) throw new Error('The source is of no known kind')
    settle({ type: details.type, info: details })
  } catch (error) {
    console.warn('A source was not loaded', error)
    settle({ failed: true })
  }
}
