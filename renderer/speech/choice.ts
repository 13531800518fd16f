/** The user's choice of voices lies in the host's store; every page that reads or shows it follows it there. */
import { getDefaultStore } from 'jotai'
import { ask, onPush, tell } from '../shell/host'
import { activeVcn } from './state'
import { type ActiveVcn, normalizeActiveVcn } from './voices'

const { get, set } = getDefaultStore()

const fieldsOf = (value: unknown): Record<string, unknown> =>
  value !== null && typeof value === 'object' ? (value as Record<string, unknown>) : {}

/** Takes the voice that the user has chosen, now and whenever it changes in another window. */
export function followVoice(): () => void {
  let isKnown = false
  const take = (voice: unknown): void => {
    if (!voice) return
    isKnown = true
    set(activeVcn, normalizeActiveVcn(voice))
  }
  const end = onPush('speech:voice', (choice) => {
    const { vcn, vnc } = fieldsOf(choice)
    take(vcn || vnc)
  })
  ask('store:get', 'vcn').then(
    (stored) => {
      // a voice announced meanwhile is newer
      if (!isKnown) take(fieldsOf(stored).vcn)
    },
    () => {},
  )
  return () => {
    isKnown = true
    end()
  }
}

/** Changes the choice here, in the store and in all other windows. Rejects when it can't be stored; the former one then stays. */
export async function saveVoice(change: Partial<ActiveVcn>): Promise<void> {
  const before = normalizeActiveVcn(get(activeVcn))
  const vcn = { ...before, ...change }
  set(activeVcn, vcn)
  try {
    // the music behind the voice stands in the same record
    const record = { ...fieldsOf(await ask('store:get', 'vcn')), vcn }
    await ask('store:set', 'vcn', record)
    tell('speech:voice-changed', record)
  } catch (error) {
    set(activeVcn, before)
    throw error
  }
}
