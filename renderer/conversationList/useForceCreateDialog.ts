import { getDefaultStore } from 'jotai'
import { useEffect, useState } from 'react'
import type { Id } from '../../shared/service/endpoint'
import { eventBus } from '../shell/eventBus'
import { userInfo } from '../shell/state/account'
import { scrollListToTop } from './conversationLists'
import { createChatList } from './conversationsApi'
import { getDialogList } from './loadLists'
import { adoptConversation, onConversationChange, startNewConversation } from './openConversation'
import { currentChatId } from './state'

const atoms = getDefaultStore()
const signedInUid = (): string => String(atoms.get(userInfo)?.uid ?? '')

/** Brings the chat page back to a conversation that doesn't exist yet. */
function pageInit(): void {
  eventBus.emit('creationCloseAll')
  startNewConversation()
}

/** One conversation at a time, and only for as long as nobody has gone elsewhere meanwhile. */
class ForcedCreation {
  private generation = 0
  private isCreating = false

  /** The user or the account moved on: a conversation still being created isn't wanted any more. */
  giveUp(): void {
    this.generation++
    this.isCreating = false
  }

  async run(onCreated?: (chatId: Id) => void): Promise<void> {
    pageInit()
    if (this.isCreating) return
    const turn = ++this.generation
    const uid = signedInUid()
    this.isCreating = true
    try {
      const created = await createChatList()
      const isWanted = turn === this.generation && !atoms.get(currentChatId) && uid === signedInUid()
      if (!created || !isWanted) return
      // the new conversation stays selected, wherever the list has it
      getDialogList('init').catch((error: unknown) => console.warn('The conversation list was not loaded', error))
      adoptConversation(created.id)
      scrollListToTop()
      onCreated?.(created.id)
    } catch (error) {
      console.warn('No conversation was created', error)
    } finally {
      if (turn === this.generation) this.isCreating = false
    }
  }
}

/** Gives uploads and prompts from elsewhere a conversation of their own. */
export function useForceCreateDialog() {
  const [creation] = useState(() => new ForcedCreation())
  useEffect(() => {
    const end = onConversationChange(({ chatId, newSession }) => {
      if (chatId || newSession) creation.giveUp()
    })
    return () => {
      end()
      creation.giveUp()
    }
  }, [creation])

  const forceCreateDialog = (onCreated?: (id: Id) => void): void => void creation.run(onCreated)
  return { forceCreateDialog, pageInit }
}
