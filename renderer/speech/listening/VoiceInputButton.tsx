import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react'
import { eventBus } from '../../shell/eventBus'
import { ask, onPush, tell } from '../../shell/host'
import { isHarmonyOS } from '../../shell/platform'
import { popups } from '../../shell/popups'
import { Icon } from '../../shell/ui/marks/Icon'
import { VoicePlayIcon } from '../VoicePlayIcon'
import { BetweenWords } from './BetweenWords'
import { listen as listenBySocket, type Listen, type Listening, type ListeningProblem } from './recognition'
import css from './VoiceInputButton.module.css'

const LONGEST_MS = 60_000

const REFUSED = '请允许使用麦克风后重试'
const problems: Record<ListeningProblem, string> = {
  missing: '没有找到麦克风，请连接后重试',
  refused: REFUSED,
  unusable: '麦克风暂时不能使用，请检查后重试',
  disconnected: '语音识别中断了，请检查网络后重试',
}

export interface VoiceInput {
  /** Ends a recording. What is understood later is dropped. */
  stopAudio: () => void
}

interface VoiceInputButtonProps {
  ref?: Ref<VoiceInput>
  /** A recording begins: the microphone is being opened, which may take a while. */
  changeInputType?: () => void
  /** Called with the whole text, as far as it was understood. */
  send: (text: string) => void
  disabled?: boolean
  /** In the launcher, Space begins a recording as long as nothing is typed, and ends it. */
  from?: 'quick_client'
  /** What is typed. */
  value?: string
  listen?: Listen
}

type Phase = 'off' | 'opening' | 'listening' | 'ending'

const labels: Record<Phase, string> = {
  off: '语音输入',
  opening: '正在打开麦克风',
  listening: '结束录音',
  ending: '正在识别',
}

/** One press begins a recording, the next one ends it. */
export function VoiceInputButton({
  ref,
  changeInputType,
  send,
  disabled,
  from,
  value = '',
  listen = listenBySocket,
}: VoiceInputButtonProps) {
  const [phase, setPhase] = useState<Phase>('off')
  const listening = useRef<Listening>(null)
  /** Counts what was begun and stopped: only the newest may still open the microphone. */
  const attempts = useRef(0)
  const betweenWords = useRef(new BetweenWords())
  useEffect(() => betweenWords.current.follow(), [])

  const stopAudio = (): void => {
    attempts.current++
    betweenWords.current.drop()
    listening.current?.cancel()
    listening.current = null
    setPhase('off')
  }
  useImperativeHandle(ref, () => ({ stopAudio }), [])
  useEffect(() => {
    window.addEventListener('workbench-surface-hidden', stopAudio)
    return () => {
      window.removeEventListener('workbench-surface-hidden', stopAudio)
      stopAudio()
    }
  }, [])

  const finish = (): void => {
    if (!listening.current) return stopAudio()
    setPhase('ending')
    listening.current.finish()
  }
  // the words that come last are waited for, too
  useEffect(() => {
    if (phase !== 'listening') return
    const timer = setTimeout(() => {
      void popups.message.info('一次最多录 60 秒，继续说请再按一次')
      finish()
    }, LONGEST_MS)
    return () => clearTimeout(timer)
  }, [phase])

  // a voice that begins to read would be written down
  const isOpen = phase === 'opening' || phase === 'listening'
  useEffect(() => {
    if (!isOpen) return
    const ends = [eventBus.on('stopAudio', finish), onPush('speech:stop', finish)]
    return () => {
      for (const end of ends) end()
    }
  }, [isOpen])

  const begin = async (): Promise<void> => {
    const attempt = ++attempts.current
    eventBus.emit('stopAudio')
    tell('speech:started')
    setPhase('opening')
    // the last words of the recording before
    betweenWords.current.finish()
    changeInputType?.()
    if (isHarmonyOS()) {
      const isAllowed = await ask('window:microphone')
      if (attempt !== attempts.current) return
      if (!isAllowed) {
        setPhase('off')
        return void popups.message.warning(REFUSED)
      }
    }
    listening.current = listen({
      onStart: () => setPhase('listening'),
      onText: (text) => betweenWords.current.run(() => send(text)),
      onEnd: (problem) => {
        listening.current = null
        setPhase('off')
        if (problem) void popups.message.warning(problems[problem])
      },
    })
  }
  const isOn = phase !== 'off'
  const press = (): void => (isOn ? finish() : void begin())

  /** Pressed here, and for nothing else: Space also chooses composed words, changes the way of typing, opens windows. */
  const isSpaceDown = useRef(false)
  const handleSpace = useEffectEvent((event: KeyboardEvent) => {
    // a focused button takes the key for itself
    if (event.code !== 'Space' || event.target instanceof HTMLButtonElement) return
    if (event.type === 'keydown') {
      const { isComposing, ctrlKey, altKey, shiftKey, metaKey } = event
      isSpaceDown.current = !(isComposing || ctrlKey || altKey || shiftKey || metaKey)
      // the key that ends a recording is no part of the text
      if (isOn && isSpaceDown.current) event.preventDefault()
      return
    }
    if (!isSpaceDown.current) return
    isSpaceDown.current = false
    if (isOn || (!value.trim() && !disabled)) press()
  })
  useEffect(() => {
    if (from !== 'quick_client') return
    const ends = (['keydown', 'keyup'] as const).map((type) => {
      window.addEventListener(type, handleSpace)
      return () => window.removeEventListener(type, handleSpace)
    })
    return () => {
      for (const end of ends) end()
    }
  }, [from])
  return (
    <button
      type="button"
      className={css.button}
      title={labels[phase]}
      aria-label={labels[phase]}
      aria-pressed={isOn}
      data-phase={phase}
      disabled={disabled && !isOn}
      // the next Enter sends the words: here it would begin another recording
      onMouseDown={(event) => event.preventDefault()}
      onClick={press}
    >
      {phase === 'listening' ? <VoicePlayIcon isPlaying size={20} /> : <Icon name="microphone" />}
      {isOn && <span role="status">{phase === 'listening' ? '正在听' : labels[phase]}</span>}
    </button>
  )
}
