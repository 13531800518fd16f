/** The answers that are sound: one element plays them all. */
import { create } from 'zustand'
import { type ChatAnswerRecord, firstText } from '../../conversation'
import { loadable } from '../../shell/loadable'
import { popups } from '../../shell/popups'
import { takeTurn } from './oneSound'

/** The spoken answer that plays; empty when none does. */
export const useSpokenAnswer = create<{ playSid: string }>()(() => ({ playSid: '' }))

const rest = (): void => useSpokenAnswer.setState({ playSid: '' })

let player: HTMLAudioElement | undefined
let held = ''

/** @returns the address of its sound; a running answer has brought the sound itself */
function addressOf({ url, rawData }: ChatAnswerRecord): string {
  const address = firstText(url)
  if (address || typeof rawData !== 'string' || !rawData) return address
  const bytes = Uint8Array.from(rawData, (character) => character.charCodeAt(0))
  return (held = URL.createObjectURL(new Blob([bytes])))
}

export async function playSpokenAnswer(answer: ChatAnswerRecord): Promise<void> {
  player?.pause()
  URL.revokeObjectURL(held)
  const address = addressOf(answer)
  if (!address) {
    void popups.message.error('历史音频加载中，请刷新页面后重试!')
    return
  }
  const own = (player = new Audio(loadable(address)))
  // the pause of the one before is told when this one plays already
  const end = (): void => {
    if (player === own) rest()
  }
  own.onpause = end
  own.onended = end
  takeTurn(own)
  useSpokenAnswer.setState({ playSid: firstText(answer.sid) })
  try {
    await own.play()
  } catch (error) {
    // another one took its turn before this one had begun
    if (error instanceof DOMException && error.name === 'AbortError') return
    end()
    void popups.message.error('没能播放，请重试')
  }
}

export const stopSpokenAnswer = (): void => player?.pause()
