/*
 * Checks that the late pause event of a first spoken answer doesn't clear the playSid of the
 * second, and that stopping the second does.
 */
import { expect, test, vi } from 'vitest'
import { playSpokenAnswer, stopSpokenAnswer, useSpokenAnswer } from './spokenAnswer'

// Hoisted above the imports, so that the stubs exist when the imported modules are evaluated.
vi.hoisted(() => {
  vi.stubGlobal('window', {})
  vi.stubGlobal('document', { baseURI: 'https://files.test' })
})
vi.mock('../../shell/popups', () => ({ popups: {} }))
vi.mock('../../shell/statistics', () => ({}))

/** As in a page, its events come after the call that causes them. */
class FakeAudio {
  onpause?: () => void
  play = async (): Promise<void> => {}
  pause = (): void => void setTimeout(() => this.onpause?.())
}

test('the second spoken answer counts as playing until it is stopped', async () => {
  vi.stubGlobal('Audio', FakeAudio)
  // Its timer is set after the one in pause, so onpause has run when it resolves.
  const happened = () => new Promise((resolve) => setTimeout(resolve))
  const answer = { origin: 'resp', message: '', url: 'https://files.test/a.wav' } as const
  await playSpokenAnswer({ ...answer, sid: 'first' })
  await playSpokenAnswer({ ...answer, sid: 'second' })
  await happened()
  expect(useSpokenAnswer.getState().playSid).toBe('second')
  stopSpokenAnswer()
  await happened()
  expect(useSpokenAnswer.getState().playSid).toBe('')
})
