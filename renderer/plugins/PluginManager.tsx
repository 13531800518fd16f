/*
 * Shows the dialog of the chosen plugin and sends what is entered there as a question. Choosing
 * happens in `choosePlugin`, which sets the shared atoms that are read here. From the dialog,
 * `ask` leads to the chat's send function: a sent question closes the dialog and unselects the
 * plugin, a refused one brings the dialog back. Where plugins are off, no dialog is shown and no
 * agent's plugin is chosen, but the hooks of the manager still run.
 */
import { useAtom, useAtomValue, useSetAtom } from 'jotai'
import { Suspense, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import type { ControlProps } from '../chat'
import { enabledPluginIds, openDraft, selectedPluginIds } from '../conversation'
import {
  isBotMode,
  judgeAnswering,
  startNewConversation,
  stayHere,
  useAiCharacterStore,
  useBotStore,
} from '../conversationList'
import { interviewPluginQuestionAtom } from '../markdown'
import { IconButton } from '../shell/ui/marks/IconButton'
import { joinTexts } from '../shell/utilities/unsentText'
import { chatTypeAtom } from '../uploads'
import { arePluginsOn, choosePluginOfAgent, chooseWishedPlugin } from './choosePlugin'
import { type DialogQuestion, questionOf } from './dialogQuestion'
import { pluginDialogs } from './pluginDialogs'
import { getPluginMarketEntity } from './pluginsApi'
import {
  closeDialog,
  type OpenDialog,
  openDialogAtom,
  pluginHintAtom,
  pluginInUseAtom,
  unselectPlugin,
  wishedPluginAtom,
} from './state'

/**
 * Reads the conditions through hooks, so the dialog and the button go away as soon as a file is
 * attached or a character is spoken to.
 */
function usePlugins(): boolean {
  const { type } = useAtomValue(chatTypeAtom)
  const isWithCharacter = useAiCharacterStore(({ isAiMode }) => isAiMode)
  return arePluginsOn(type, isWithCharacter)
}

/** Opens the dialogs of chat plugins: that of an agent, and what an address asked for. */
export function PluginManager({ chat }: ControlProps) {
  const isOn = usePlugins()
  const dialog = useAtomValue(openDialogAtom)
  // Runs also where plugins are off, because `chooseWishedPlugin` then tells the user why nothing
  // opens.
  useWishedPlugin()
  useHint()
  useInterviewQuestions()
  return (
    isOn && (
      <>
        <Chooser isLoading={chat.isLoading ?? false} />
        {dialog && <OpenPlugin key={dialog.pluginId} dialog={dialog} chat={chat} />}
      </>
    )
  )
}

/**
 * Renders nothing. As a component, unlike a hook, it can be left out while plugins are off.
 */
function Chooser({ isLoading }: { isLoading: boolean }) {
  const isWithAgent = useAtomValue(isBotMode)
  const pluginOfAgent = useBotStore(({ botDetailInfo }) => botDetailInfo?.pluginId)
  const hasPlugin = useAtomValue(pluginInUseAtom) !== ''
  // The plugin's id when it is due, otherwise something falsy. The effect runs again when loading
  // ends or the plugin in use goes away; `choosePluginOfAgent` limits this to one try for each
  // opening.
  const own = isWithAgent && !isLoading && !hasPlugin && pluginOfAgent
  useEffect(() => {
    if (own) void choosePluginOfAgent()
  }, [own])
  return null
}

function useWishedPlugin(): void {
  const wished = useAtomValue(wishedPluginAtom)
  const setWished = useSetAtom(wishedPluginAtom)
  useEffect(() => {
    if (!wished) return
    // Emptied before the choice begins, so that a later mount doesn't choose the same plugin
    // again.
    setWished('')
    void chooseWishedPlugin(wished)
  }, [wished, setWished])
}

/** The composer says what the plugin in use does. */
function useHint(): void {
  const plugin = useAtomValue(pluginInUseAtom)
  const setHint = useSetAtom(pluginHintAtom)
  useEffect(() => {
    // A description that arrives after the plugin was changed must not overwrite the hint of the
    // next one.
    let isCurrent = true
    if (plugin)
      getPluginMarketEntity(plugin).then(
        (found) => isCurrent && setHint(found?.descriptionForHuman ?? ''),
        (error: unknown) => console.warn('The plugin was not found', error),
      )
    return () => {
      isCurrent = false
      setHint('')
    }
  }, [plugin, setHint])
}

/** One that was pressed in an answer is the next question. */
function useInterviewQuestions(): void {
  const [pressed, setPressed] = useAtom(interviewPluginQuestionAtom)
  useEffect(() => {
    if (!pressed) return
    openDraft().setText(pressed)
    setPressed('')
  }, [pressed, setPressed])
}

/**
 * Keyed by plugin id: opening the same plugin again while its dialog is hidden keeps what was
 * typed, another plugin starts afresh.
 */
function OpenPlugin({ dialog, chat }: { dialog: OpenDialog } & Pick<ControlProps, 'chat'>) {
  // The dialog hides while its question or upload is on its way. A new opening is another object, and so shows again.
  const [hidden, setHidden] = useState<OpenDialog>()
  // An id without an entry would fail here. `choosePlugin` and `PluginButton` both look the id up
  // before they open it.
  const { Dialog, beginsTopic } = pluginDialogs[dialog.pluginId]!

  const show = (): void => setHidden(undefined)
  const ask = async (asked: DialogQuestion): Promise<void> => {
    // While an answer is judged to be still running, the dialog stays open with its content.
    if (judgeAnswering()) return
    const question = questionOf(dialog.pluginId, asked)
    // at once: what is written in an open dialog keeps the question from beginning another conversation
    flushSync(() => setHidden(dialog))
    // Taken before the wait below, to notice whether the user went to another conversation
    // meanwhile. Then the question isn't sent: its text is joined with that draft's.
    const isStillHere = stayHere()
    const draft = openDraft()
    // A line is drawn when the button reopened the dialog, not at the first opening.
    if (dialog.isAgain && beginsTopic && chat.dialogEnable !== 0) await chat.drawHistoryLine?.()
    // its dialog is gone, too
    if (!isStillHere()) return draft.setText(joinTexts(question.text, draft.text))
    const isAccepted = await chat.handleSendBtnClick({
      ...question,
      giveBack: show,
      onSent: () => {
        closeDialog(dialog)
        unselectPlugin() // the conversation has it now
      },
    })
    // Nothing was sent, so the dialog returns with its entries.
    if (!isAccepted) show()
  }
  // For work that ends without a question. Success closes the dialog, failure shows it again; the
  // error stops here, so the work must tell the user itself.
  const hideWhile = (work: Promise<void>): void => {
    setHidden(dialog)
    work.then(() => closeDialog(dialog), show)
  }
  const close = (): void => {
    closeDialog(dialog)
    if (!chat.conversationStarted) startNewConversation({ mode: 'chat' })
  }
  return (
    <Suspense>
      <Dialog isOpen={hidden !== dialog} ask={(asked) => void ask(asked)} hideWhile={hideWhile} onClose={close} />
    </Suspense>
  )
}

/** Beside the send button: opens the dialog of the plugin in use again. */
export function PluginButton({ disabled }: ControlProps) {
  const isOn = usePlugins()
  const pluginId = useAtomValue(pluginInUseAtom)
  const isSelected = useAtomValue(selectedPluginIds).length > 0
  // Compared as whole ids: in "12,34" a plain text search would also find "2".
  const isEnabled = useAtomValue(enabledPluginIds).split(',').includes(pluginId)
  const open = useSetAtom(openDialogAtom)
  const plugin = pluginDialogs[pluginId]
  // Kept plugins have the button as long as they are in use, others while something is selected
  // and the id isn't among the enabled ones.
  if (!isOn || !plugin || !(plugin.isKept || (isSelected && !isEnabled))) return null
  return (
    <IconButton
      icon={plugin.icon}
      label={plugin.tip}
      size={32}
      disabled={disabled}
      onClick={() => open({ pluginId, isAgain: true })}
    />
  )
}
