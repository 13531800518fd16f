/** Where features add their controls to the composer. A place without any isn't drawn. */
import type { Atom } from 'jotai'
import type { ComponentType, RefObject } from 'react'
import type { VoiceInput } from '../../speech'
import type { AskWindowProps } from './props'

export interface ControlProps {
  /** What the composer got from the chat page. */
  chat: AskWindowProps
  /** An answer runs, or an agent waits for the user's choice. */
  disabled: boolean
  /** Its value is the text of the question; change it with `writeQuestion`, or tell of the change by an input event. */
  input: RefObject<HTMLTextAreaElement | null>
  /** The voice input puts itself here, so that a send can stop it. */
  voice: RefObject<VoiceInput | null>
}

type Controls = readonly ComponentType<ControlProps>[]

export interface ComposerPlaces {
  /** Over every composer. */
  above?: Controls
  /** Files and pictures of the question. */
  attachments?: Controls
  /** Entries of "更多操作". */
  menu?: Controls
  /** Beside the send button. */
  tools?: Controls
  below?: Controls
  /** Stands in the empty composer, if it isn't empty itself. */
  hint?: Atom<string>
  /** The options that agents offer can be clicked: until one is, nothing else can be asked. */
  hasWorkflowOptions?: boolean
  /** A question waits for it before it is judged. */
  beforeQuestion?: () => Promise<void>
  /** What a capability has to do before its question is judged; false keeps the question, after a word to the user. */
  preparations?: Readonly<Record<string, (chat: AskWindowProps) => boolean | Promise<boolean>>>
}
