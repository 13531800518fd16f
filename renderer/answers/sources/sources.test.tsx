/*
 * Plays a generated recording through RangeAudioPlayer in a real browser, and calls showSource
 * directly to count the stop signals it sends. The player tests read the audio element itself,
 * since position and speed live there. Every test that shows something relies on endShow to clear
 * up after it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { eventBus } from '../../shell/eventBus'
import { endShow, showForTest } from '../../shell/showForTest'
import { RangeAudioPlayer } from './RangeAudioPlayer'
import { showSource } from './state'

afterEach(endShow)

/** A quarter of a second without a sound. */
function silentRecording(): string {
  // 2000 one-byte samples at 8000 a second last 0.25 s.
  const [rate, samples] = [8000, 2000]
  const file = new DataView(new ArrayBuffer(44 + samples))
  const write = (place: number, text: string): void =>
    new Uint8Array(file.buffer).set(new TextEncoder().encode(text), place)
  write(0, 'RIFF')
  // The RIFF size leaves out the first eight bytes: 44 + 2000 - 8 = 36 + 2000. Numbers in this
  // header are little-endian, hence the `true`.
  file.setUint32(4, 36 + samples, true)
  write(8, 'WAVEfmt ')
  file.setUint32(16, 16, true)
  file.setUint16(20, 1, true)
  file.setUint16(22, 1, true)
  file.setUint32(24, rate, true)
  file.setUint32(28, rate, true)
  file.setUint16(32, 1, true)
  file.setUint16(34, 8, true)
  write(36, 'data')
  file.setUint32(40, samples, true)
  // Eight-bit samples are unsigned, so silence is the middle value 128, not 0.
  new Uint8Array(file.buffer, 44).fill(128)
  return URL.createObjectURL(new Blob([file], { type: 'audio/wav' }))
}

test('a cited span that ends with its recording begins at its own start the next time', async () => {
  // The span ends at 300 ms but the recording at 250 ms, so playback ends before the span's own
  // limit is reached.
  showForTest(<RangeAudioPlayer sourceUrl={silentRecording()} timeRange={{ bg: 100, ed: 300 }} />)
  const time = () => document.querySelector('audio')?.currentTime
  await expect.poll(time).toBe(0.1)
  await page.getByRole('button', { name: '播放', exact: true }).click()
  await expect.element(page.getByRole('button', { name: '暂停' })).toBeVisible()
  await expect.element(page.getByRole('button', { name: '播放', exact: true })).toBeVisible()
  await expect.poll(time).toBe(0.1)
})

test('a recording that is loaded again keeps its speed', async () => {
  showForTest(<RangeAudioPlayer sourceUrl={silentRecording()} />)
  await page.getByRole('button', { name: '播放速度 1x' }).click()
  document.querySelector('audio')!.dispatchEvent(new Event('error'))
  await page.getByRole('button', { name: /^重\s?试$/ }).click()
  await expect.element(page.getByRole('button', { name: '播放速度 1.5x' })).toBeVisible()
  // Loading resets the rate to the element's default rate, so the chosen speed must have been
  // stored there too.
  expect(document.querySelector('audio')!.playbackRate).toBe(1.5)
})

test.each([
  ['audio', 1],
  ['video_subtitles', 1],
  ['text', 0],
] as const)('a cited source of kind "%s" silences what is being read aloud %i times', async (type, times) => {
  const stopped = vi.fn()
  const end = eventBus.on('stopAudio', stopped)
  // Even an empty `info` counts as known, so the service isn't asked.
  await showSource({ type, index: '1', qaItem: { origin: 'resp', message: '' }, info: {} })
  end()
  expect(stopped).toHaveBeenCalledTimes(times)
})
