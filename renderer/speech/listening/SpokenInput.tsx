import { type RefObject, useRef } from 'react'
import { VoiceInputButton, type VoiceInput } from './VoiceInputButton'
import { awaitSpoken, writeSpoken } from './writeSpoken'

interface SpokenInputProps {
  /** Gets the words, behind what stands in it. */
  input: RefObject<HTMLTextAreaElement | null>
  voice: RefObject<VoiceInput | null>
  disabled?: boolean
}

/** Writes into a text area what is said. */
export function SpokenInput({ input, voice, disabled }: SpokenInputProps) {
  const heard = useRef('')
  const write = (text: string): void => {
    if (input.current) writeSpoken(input.current, heard.current, text)
    heard.current = text
  }
  const begin = (): void => {
    heard.current = ''
    if (input.current) awaitSpoken(input.current)
  }
  return <VoiceInputButton ref={voice} disabled={disabled} changeInputType={begin} send={write} />
}
