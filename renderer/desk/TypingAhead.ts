import { getDefaultStore } from 'jotai'
import { draftOf } from '../conversation'
import { currentChatId, deskModeAtom, type Opening, stayHere, taskConversations } from '../conversationList'
import { popups } from '../shell/popups'
import type { OpenComposer, TypedAhead } from '../shell/ui/composer/typedAhead'
import { joinTexts, typedSince } from '../shell/utilities/unsentText'
import { taskDraftOf } from '../work'

const { get } = getDefaultStore()

/** Tasks have drafts of their own. A conversation that doesn't exist yet has none. */
function draftFor({ chatId, mode }: Opening) {
  if (chatId === undefined) return undefined
  const isTask = mode ? mode === 'work' : taskConversations.has(chatId)
  return isTask ? taskDraftOf(chatId) : draftOf(chatId)
}

const openDraft = () => draftFor({ chatId: get(currentChatId), mode: get(deskModeAtom) })

/** What is typed for a conversation that is still being opened: it waits in its draft, whether or not that opens. */
export class TypingAhead {
  text: string
  private readonly draft
  private readonly before
  private readonly isStillHere = stayHere()
  private sent: string | undefined

  constructor(private readonly opening: Opening) {
    this.draft = draftFor(opening)
    this.text = this.before = this.draft?.text ?? ''
  }

  write(text: string): void {
    this.text = text
    this.draft?.setText(text)
  }

  /** False: nothing was typed. What waited there isn't sent by a key that was held too long. */
  send(): boolean {
    if (this.text === this.before || this.text.trim() === '') return false
    this.sent ??= this.text
    return true
  }

  get hasOpened(): boolean {
    const { chatId } = this.opening
    const open = String(get(currentChatId))
    return !this.isStillHere() && (chatId === undefined ? open !== '' : open === String(chatId))
  }

  /** Whether the composer is that of the conversation, which is open now. */
  isFor = (composer: OpenComposer): boolean => composer.draft === openDraft()

  take(selection?: readonly [number, number]): TypedAhead {
    const { text, before, sent } = this
    const draft = openDraft()!
    if (draft === this.draft) return { text, before, selection, sent }
    // only now it is known which draft it has
    const typed = this.withdraw()
    const waiting = draft.text
    const shift = joinTexts(waiting, typed).length - typed.length
    return {
      text: joinTexts(waiting, typed),
      before: waiting,
      selection: selection && [selection[0] + shift, selection[1] + shift],
      sent: waiting ? undefined : sent,
    }
  }

  /** Nothing can be asked there, or there is no such conversation: the text waits in the next new one. */
  moveToNew(): void {
    const typed = this.withdraw()
    if (!typed) return
    const next = draftOf('')
    next.setText(joinTexts(next.text, typed))
    void popups.message.info('刚才输入的内容放在新对话里了')
  }

  /** It didn't open. */
  leave(): void {
    if (!this.draft) this.moveToNew()
  }

  private withdraw(): string {
    const typed = typedSince(this.text, this.before)
    this.write(this.before)
    return typed
  }
}
