import { getDefaultStore } from 'jotai'
import { useState } from 'react'
import type { Id } from '../../shared/service/endpoint'
import { createChatList } from './conversationsApi'
import { mixedConversations } from './conversationLists'
import { curLeftPaneWin, currentChatId, initChatFlag, isBotMode, isCreateNewDialogAtom } from './state'
import { popups } from '../shell/popups'
import { useAiCharacterStore } from './agents'
import { tellFailure } from '../shell/tellFailure'
import { getQueryString } from '../shell/utilities'
import { useNormalChatInfoStore } from './normalChatInfo'
import {
  forgetChoices,
  forgetPluginWelcome,
  leaveAgentMode,
  PANE,
  scrollListToTop,
  selectAgentChat,
  selectNothing,
} from './chatSelection'
import { handleDeleteOneBotDialog, handleDeleteOnePersonalityDialog } from './deleteDialogs'
import { handleSaveFile } from './fileHandOver'
import { judgeAnswering } from './judgeAnswering'
import { getBotList, getDialogList, getNewChatList, getPersonalityList, onDismissGroup } from './loadLists'
import { listTexts } from './texts'

const atoms = getDefaultStore()

function handleBotBtnClick(): void {
  if (judgeAnswering()) return
  useNormalChatInfoStore.getState().setNormalChatInfo({})
  selectNothing()
  atoms.set(isBotMode, true)
  useAiCharacterStore.getState().setIsAiMode(false)
  atoms.set(curLeftPaneWin, PANE.agents)
  forgetChoices()
  forgetPluginWelcome()
}

/** Each caller creates one conversation at a time. */
function dialogOperations() {
  let creating = false

  async function createNewDialog(silent = false): Promise<void> {
    if (judgeAnswering()) return
    forgetPluginWelcome()
    if (creating) return
    leaveAgentMode()
    creating = true
    try {
      const creation = createChatList()
      atoms.set(initChatFlag, (flag) => !flag)
      const created = await creation
      if (!created) return
      atoms.set(currentChatId, created.id)
      atoms.set(isCreateNewDialogAtom, true)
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
      void getBotList()
      scrollListToTop()
      selectAgentChat(created.id, created.botId ?? botId)
      callback?.()
    } catch (error) {
      tellFailure(error, '创建失败')
      setTimeout(() => {
        window.location.hash = '#/desk'
        window.location.reload()
      }, 3000)
    } finally {
      creating = false
    }
  }

  /** Loads every list and does what the page's address asks for. */
  async function getAllDialogList(): Promise<void> {
    const asked = (name: string): string => getQueryString(name) ?? ''
    const [chatId, botId, personalityId] = [asked('chatId'), asked('botId'), asked('personalityId')]
    try {
      const list = await mixedConversations.read()
      const takeList = () => getBotList(undefined, undefined, undefined, undefined, list)

      void (chatId && botId ? getBotList('jump', chatId, botId, undefined, list) : takeList())
      void getPersonalityList(personalityId && chatId, personalityId, list)
      if (botId && !chatId) {
        atoms.set(isBotMode, true)
        void createBotDialog({ botId }, () => {
          atoms.set(curLeftPaneWin, PANE.agents)
          void handleSaveFile(botId, asked('takeFile'))
          void takeList()
        })
      }
      await (chatId && !botId ? getDialogList('jump', chatId) : getDialogList('init'))
    } catch (error) {
      console.error('getAllList error', error)
    }
  }

  return {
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
}

/** The user's conversation lists and the choice among them. */
export function useDialogList() {
  const [operations] = useState(dialogOperations)
  return operations
}
