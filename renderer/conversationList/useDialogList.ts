/*
 * Creates conversations and does what the page's address asks for. Both ways of creating share the
 * flag `creating` and refuse while `judgeAnswering` objects. What they create is made the open
 * conversation through `openConversation`, and the lists are loaded again through `loadLists`. The
 * operations stand in one constant object, so `useDialogList` gives the same functions at each
 * render.
 */
import type { Id } from '../../shared/service/endpoint'
import { popups } from '../shell/popups'
import { tellFailure } from '../shell/tellFailure'
import { getQueryString } from '../shell/utilities'
import { judgeAnswering } from './answering'
import { mixedConversations, scrollListToTop } from './conversationLists'
import { createChatList } from './conversationsApi'
import { handleDeleteOneBotDialog, handleDeleteOnePersonalityDialog } from './deleteDialogs'
import { handleSaveFile } from './useJumpToBot'
import { getBotList, getDialogList, getNewChatList, getPersonalityList, onDismissGroup } from './loadLists'
import { adoptConversation, choose, startNewConversation } from './openConversation'
import { listTexts } from './texts'

/** One conversation is created at a time. */
let creating = false

/**
 * `silent` leaves out only the message of success; a failure is still told.
 */
async function createNewDialog(silent = false): Promise<void> {
  if (judgeAnswering() || creating) return
  // Set before anything is awaited, so a second click in the meantime returns at the check above.
  creating = true
  try {
    const creation = createChatList()
    // The page is emptied while the request is under way. `adoptConversation` then merely adds the
    // id, without telling the change listeners, so what was entered meanwhile isn't cleared.
    startNewConversation()
    const created = await creation
    if (!created) return
    adoptConversation(created.id)
    if (!silent) void popups.message.success(listTexts.createDone)
    // the new conversation stays selected, wherever the list has it
    getDialogList('init').catch((error: unknown) => console.warn('The conversation list was not loaded', error))
    scrollListToTop()
  } catch (error) {
    tellFailure(error, '创建失败')
  } finally {
    creating = false
  }
}

async function createBotDialog({ botId }: { botId: Id }, callback?: () => void): Promise<void> {
  if (judgeAnswering() || creating) return
  creating = true
  try {
    const created = await createChatList({ botId })
    if (!created) return
    // Without an action or ids this only refreshes the list and selects nothing, so it can't
    // disturb the choice below, whenever it ends. It also catches its own errors.
    void getBotList()
    scrollListToTop()
    choose({ chatId: created.id, botId: created.botId ?? botId, kind: 'agent' })
    callback?.()
  } catch (error) {
    tellFailure(error, '创建失败')
    // A reload takes the message with it, so it comes three seconds later.
    setTimeout(() => {
      window.location.hash = '#/desk'
      window.location.reload()
    }, 3000)
  } finally {
    creating = false
  }
}

function handleBotBtnClick(): void {
  // Agent mode with neither a conversation nor an agent chosen yet.
  if (!judgeAnswering()) choose({ chatId: '', kind: 'agent' })
}

/** Loads every list and does what the page's address asks for. */
async function getAllDialogList(): Promise<void> {
  // A missing parameter becomes empty text, which counts as not asked for in the conditions below.
  const asked = (name: string): string => getQueryString(name) ?? ''
  const [chatId, botId, personalityId] = [asked('chatId'), asked('botId'), asked('personalityId')]
  try {
    // Read once and handed to both loaders below, which then don't ask the service for it again.
    const list = await mixedConversations.read()
    const takeList = () => getBotList(undefined, undefined, undefined, undefined, list)

    // With chatId 7 and botId 2, 'jump' clicks the element `list-item-7` half a second later;
    // otherwise the list is only taken over.
    void (chatId && botId ? getBotList('jump', chatId, botId, undefined, list) : takeList())
    void getPersonalityList(personalityId && chatId, personalityId, list)
    // An agent without a conversation gets a new one; stored files follow only if `takeFile` is
    // "1".
    if (botId && !chatId) {
      void createBotDialog({ botId }, () => {
        void handleSaveFile(botId, asked('takeFile'))
        void takeList()
      })
    }
    // A chatId without a botId is opened from the general list. 'init' loads that list and leaves
    // the selection to the calls above.
    await (chatId && !botId ? getDialogList('jump', chatId) : getDialogList('init'))
  } catch (error) {
    console.error('getAllList error', error)
  }
}

const operations = {
  getAllDialogList,
  getDialogList,
  getBotList,
  getPersonalityList,
  getNewChatList,
  onDismissGroup,
  handleDeleteOneBotDialog,
  handleDeleteOnePersonalityDialog,
  createNewDialog,
  createBotDialog,
  judgeAnswering,
  handleBotBtnClick,
}

/** The user's conversation lists and the choice among them. */
export const useDialogList = () => operations
