/*
 * Runs readings, the answer speaker, the socket speech and the voice input button in a browser
 * page. The host, the sockets and the recognizer are replaced by fakes, which record calls or let
 * a test send events at the moment it chooses. Readings and the answer speaker still meet on the
 * real event bus and the default store, so one reading can silence another here as it does in the
 * program.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { eventBus } from '../shell/eventBus'
import { fakeHost } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import type { ListeningEvents, ListeningProblem } from './listening/recognition'
import { VoiceInputButton } from './listening/VoiceInputButton'
import { answerSpeaker } from './speaking/answerSpeaker'
import { Reading, type ReadingPhase } from './speaking/Reading'
import { speak } from './speaking/synthesis'
import { TtsModule } from './speaking/TtsModule'
import { activeVcn, isAudioPlayingFlag } from './state'
import { defaultActiveVcn } from './voices'

afterEach(endShow)

/**
 * At 33 characters it passes the 30 that a reading waits for, so the voice is chosen at the first
 * feed.
 */
const SENTENCE = '今天晴，被子可以拿到院子里晒一晒，傍晚之前记得收回来，夜里会起雾。'

function read(text = SENTENCE) {
  const phases: ReadingPhase[] = []
  const said: string[] = []
  const judged: string[] = []
  const reading = new Reading({
    chooseVoice: (words) => {
      judged.push(words)
      return { vcn: 'zh', speed: 50 }
    },
    onChange: (phase) => phases.push(phase),
    speak: () => ({
      say: (text) => said.push(text),
      finish: () => said.push('end'),
      stop: () => said.push('silence'),
    }),
  })
  // The line break completes the line, so the text is said at once and not held back for more.
  reading.feed(`${text}\n`)
  return { phases, said, judged, reading }
}

test('whatever takes the voice away silences it, once', () => {
  const host = fakeHost()
  const silences: [string, () => void][] = [
    ['another page begins', () => host.push('speech:stop')],
    ['another text begins', () => read()],
    ['the desk shows something else', () => window.dispatchEvent(new Event('workbench-surface-hidden'))],
    ['somebody asks for silence', () => eventBus.emit('stopAudio')],
  ]
  for (const [why, silence] of silences) {
    const { phases, said, reading } = read()
    silence()
    // The reading is over by now, so neither this text nor the finish may leave a trace in what
    // was said.
    reading.feed('明天雨。')
    reading.finish()
    expect([why, said, phases]).toEqual([why, [SENTENCE, 'silence'], ['loading', 'over']])
  }
})

test('an answer that comes is not read to who has gone away or hears something else by then', () => {
  const host = fakeHost()
  const { get, set } = getDefaultStore()
  // Without autoStreamTts, start returns early and even the undisturbed answer would stay unread.
  set(activeVcn, { ...defaultActiveVcn, autoStreamTts: true })
  const isReadAfter = (meanwhile?: () => void): boolean => {
    answerSpeaker.expect()
    meanwhile?.()
    answerSpeaker.start('answer')
    // The flag is set as soon as the reading is made, by its loading phase, so no text has to be
    // fed.
    const isRead = get(isAudioPlayingFlag)
    answerSpeaker.stop()
    return isRead
  }
  expect(isReadAfter()).toBe(true)
  expect(isReadAfter(() => host.push('speech:stop'))).toBe(false)
  // This other reading is over before start is called, but its beginning emitted stopAudio, and
  // that is enough to withdraw the wish.
  expect(isReadAfter(() => read().reading.stop())).toBe(false)
})

test('an English title does not choose the voice of a Chinese answer', () => {
  fakeHost()
  // The title has only 6 characters, so it is held back until more words tell the language.
  const { said, judged, reading } = read('# Python')
  expect(judged).toEqual([])
  reading.feed(`${SENTENCE}\n`)
  reading.feed('好。\n')
  reading.finish()
  // The voice is judged once, by the title and the first sentence together; the later 好。 goes
  // straight to the speech.
  expect(judged).toEqual([`Python\n${SENTENCE}`])
  expect(said).toEqual(['Python', SENTENCE, '好。', 'end'])
})

test('of a story, the service hears whose voices are wanted; a lost connection ends it once all is heard', async () => {
  fakeHost()
  const sockets: FakeSocket[] = []
  class FakeSocket {
    onmessage?: (message: { data: unknown }) => void
    onclose?: () => void
    constructor(readonly address: string) {
      sockets.push(this)
    }
    close(): void {}
  }
  vi.stubGlobal('WebSocket', FakeSocket)
  const told: unknown[] = []
  showForTest(
    <TtsModule
      audioText="“来了。”老周说。"
      isAudioPlaying
      isMultiRole
      playSid="page 1"
      changeMultiLoading={() => told.push('heard')}
      changeAudioBtn={(isPlaying) => told.push(isPlaying)}
    />,
  )
  await expect.poll(() => sockets.length).toBe(1)
  const [socket] = sockets
  expect(new URL(socket!.address).searchParams.get('story')).toBe('page 1')
  socket!.onmessage?.({ data: new ArrayBuffer(9_600) })
  // No text message came before the close, so the speech counts as broken off. Its failure is put
  // off until the sound already fetched has been played.
  socket!.onclose?.()
  // The first sound has been reported, but not yet the end: that would show as false.
  expect(told).toEqual(['heard'])
  await expect.poll(() => told).toEqual(['heard', false])
  vi.unstubAllGlobals()
})

test('a text that gets no sound for long has failed, a pause between texts has not', () => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'WebSocket',
    class {
      /**
       * speak compares readyState with this constant; with both at 1 the socket counts as open.
       */
      static OPEN = 1
      readyState = 1
      send(): void {}
      close(): void {}
    },
  )
  const fail = vi.fn()
  const speech = speak({ vcn: 'zh', speed: 50 }, { onSound: () => {}, onEnd: () => {}, onFailure: fail })
  // Nothing is queued or awaited during this minute, so the watch keeps moving the start of the
  // silence forward.
  vi.advanceTimersByTime(60_000)
  speech.say('今天晴。')
  // 14 seconds stay below the 15 that a text may wait for its sound.
  vi.advanceTimersByTime(14_000)
  expect(fail).not.toHaveBeenCalled()
  vi.advanceTimersByTime(60_000)
  // Failing also stops the timer that watches, so the rest of the minute brings no second call.
  expect(fail).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

function showVoiceInput(props: Partial<Parameters<typeof VoiceInputButton>[0]> = {}) {
  fakeHost()
  const heard: string[] = []
  const calls: string[] = []
  let events: ListeningEvents | undefined
  showForTest(
    <VoiceInputButton
      send={(text) => heard.push(text)}
      listen={(given) => {
        // Kept so that the test can act as the recognizer and decide when words, problems and the
        // end arrive.
        events = given
        given.onStart()
        return { finish: () => calls.push('finish'), cancel: () => calls.push('cancel') }
      }}
      {...props}
    />,
  )
  // events is a function because the recognizer's events are known only after a recording has
  // begun.
  return { heard, calls, events: () => events! }
}

test('a recording ends when something else is heard, and keeps its last words', async () => {
  const { heard, calls, events } = showVoiceInput()
  await off.click()
  eventBus.emit('stopAudio')
  // These words come after the silence and must still be sent, which is why the recording is
  // finished and not cancelled.
  events().onText('今天')
  events().onEnd()
  await expect.element(off).toBeEnabled()
  expect([heard, calls]).toEqual([['今天'], ['finish']])
})

/**
 * The tests above can use these locators, as their bodies run only after the whole module has been
 * evaluated.
 */
const off = page.getByRole('button', { name: '语音输入' })
const on = page.getByRole('button', { name: '结束录音' })

test.each<[ListeningProblem, string]>([
  ['missing', '没有找到麦克风，请连接后重试'],
  ['refused', '请允许使用麦克风后重试'],
  ['disconnected', '语音识别中断了，请检查网络后重试'],
])('a recording that ends because of "%s" says so and keeps what was understood', async (problem, text) => {
  const { heard, events } = showVoiceInput()
  await off.click()
  events().onText('今天')
  events().onEnd(problem)
  await expect.element(page.getByText(text).last()).toBeVisible()
  await expect.element(off).toBeEnabled()
  expect(heard).toEqual(['今天'])
})

test.each<[string, () => Promise<void>]>([
  ['the text is sent', () => userEvent.keyboard('{Enter}')],
  ['the next recording begins', () => off.click()],
])('last words that wait for the end of a typed one are there before %s', async (_what, goOn) => {
  const order: string[] = []
  const { events } = showVoiceInput({ send: (text) => order.push(text), changeInputType: () => order.push('begin') })
  await off.click()
  // A key typed during the recording makes the recognized words wait, even beyond the recording's
  // end.
  await userEvent.keyboard('x')
  events().onText('今天')
  events().onEnd()
  expect(order).toEqual(['begin'])
  const watch = (): void => void order.push('Enter')
  // The listener sits on the body, so the waiting words must be sent before the key press has
  // risen that far.
  document.body.addEventListener('keydown', watch)
  await goOn()
  document.body.removeEventListener('keydown', watch)
  // What follows the first two entries depends on the row, so it is left out.
  expect(order.slice(0, 2)).toEqual(['begin', '今天'])
})

test('in the launcher, Space begins and ends a recording, but not behind a text', async () => {
  const { calls } = showVoiceInput({ from: 'quick_client', value: '' })
  // Space together with a modifier key must not begin a recording.
  for (const keys of ['{Control>} {/Control}', '{Shift>} {/Shift}', '{Alt>} {/Alt}']) await userEvent.keyboard(keys)
  window.dispatchEvent(new KeyboardEvent('keyup', { code: 'Space' })) // it was pressed in another window
  await expect.element(off).toBeVisible()
  await userEvent.keyboard(' ')
  await expect.element(on).toBeVisible()
  // Neither a Space that belongs to a composition nor a lone release may end the running
  // recording.
  window.dispatchEvent(new KeyboardEvent('keydown', { code: 'Space', isComposing: true }))
  window.dispatchEvent(new KeyboardEvent('keyup', { code: 'Space' }))
  expect(calls).toEqual([])
  await userEvent.keyboard(' ')
  expect(calls).toEqual(['finish'])
  // The first button has to go, or the locator could find two of the same name.
  endShow()
  // With a text in the field, Space is an ordinary character and the button stays off.
  showVoiceInput({ from: 'quick_client', value: '今天' })
  await expect.element(off).toBeVisible()
  await userEvent.keyboard(' ')
  await expect.element(off).toBeVisible()
})
