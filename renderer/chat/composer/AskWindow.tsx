/*
 * Draws the chat page's composer and connects its parts. The question's text is kept in the open
 * draft, not here: the field and the controls write to it, and submit hands it to the question
 * sender, which checks it and passes it to the page's handler. Two conditions close the composer,
 * a workflow choice that is still due and a running answer; both make the field read-only and
 * refuse files, but only the second offers to stop. Other rooms add their controls through
 * chat.places, and these share the refs of the field and the voice input.
 */
import { atom, useAtomValue } from 'jotai'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { readReport } from '../../answers'
import { buttonsInfo, type ChatRecord } from '../../conversation'
import { onConversationChange, useBotStore } from '../../conversationList'
import { tell } from '../../shell/host'
import { MenuEntry } from '../../shell/ui/composer/MenuEntry'
import { MoreActionsMenu } from '../../shell/ui/floating/MoreActionsMenu'
import { ComposerBox } from '../../shell/ui/composer/ComposerBox'
import type { VoiceInput } from '../../speech'
import css from './AskWindow.module.css'
import { hasFilesAtom } from './attachments'
import { AnswerMode } from './capability/AnswerMode'
import { ChosenCapability, FunctionButtonBar } from './capability/FunctionButtonBar'
import { useServices } from './capability/serviceType'
import { useCapabilities } from './capability/useCapabilities'
import { ComposerFileList } from './files/ComposerFileList'
import { ImageUploadButton } from './files/ImageUploadButton'
import { takeFiles } from './files/takeFiles'
import { UploadEntry } from './files/UploadEntry'
import { chooseProblemPhoto } from './math/chooseProblemPhoto'
import { MathProblemUpload } from './math/MathProblemUpload'
import type { ComposerPlaces, ControlProps } from './places'
import { isAnswering as isAnsweringChat, type AskWindowProps } from './props'
import { QuestionInput } from './QuestionInput'
import { Quote } from './Quote'
import { SendControl } from './SendControl'
import { useTopicReset } from './resetTopic'
import { useQuote } from './useQuote'
import { useTaskMemorySync, useWebSearchDefault } from './useConversationExtras'
import { useOpenDraft } from './useOpenDraft'
import { useQuestionSender } from './useQuestionSender'
import { isWorkflowLocked } from './workflowLock'

/** The composer of the chat page. */
export function AskWindow(chat: AskWindowProps) {
  // Both refs are shared: the added controls get them as props, and the page gets their current
  // values through onAskRef.
  const input = useRef<HTMLTextAreaElement>(null)
  const voice = useRef<VoiceInput>(null)
  const [menuOpen, setMenuOpen] = useState(false)
  const hasFiles = useAtomValue(hasFilesAtom)
  const agentVersion = useBotStore((store) => store.botDetailInfo?.version)

  const solvesProblems = useAtomValue(buttonsInfo).buttonsName === 'answer_question'

  // A hook can't be skipped, so an atom with an empty text stands in when no room gives a hint.
  const hint = useAtomValue(chat.places?.hint ?? noHint)

  // Applies only where a room offers workflow options; mergedList[0] is the newest record.
  const isLocked = chat.places?.hasWorkflowOptions === true && isWorkflowLocked(agentVersion, chat.mergedList[0])
  const isAnswering = isAnsweringChat(chat)
  // The sender gets the chat props as last drawn, because they can change while a question waits
  // for its checks.
  const { sender, isBusy } = useQuestionSender(chat)
  useOpenDraft(input, sender)
  useTopicReset(chat)
  useQuote(input)
  const chooseCapability = useCapabilities(Boolean(chat.conversationStarted))
  useServices()
  useTaskMemorySync()
  useWebSearchDefault()

  // As an effect event it reads the current props without being a dependency, so the effect below
  // can run just once. The function handed over does nothing when the field is gone.
  const handOver = useEffectEvent(() =>
    chat.onAskRef?.(input.current, voice.current, () => void (input.current && sender.submit())),
  )
  // Children are mounted before this effect runs, so the field's ref is already set.
  useEffect(() => handOver(), [])
  // what is said belongs to the conversation in which it was begun
  useEffect(() => onConversationChange(() => voice.current?.stopAudio()), [])

  // The sender reads the draft's text within the call itself, so stopping the voice input
  // afterwards doesn't alter what is sent.
  const submit = (): void => {
    if (isLocked || !input.current) return
    void sender.submit()
    voice.current?.stopAudio()
  }
  /** Agents for mathematics need no words. */
  const handlePictures = (): void => {
    // With other agents the pictures wait in the composer, and the focus invites the words that go
    // with them.
    input.current?.focus()
    if (useBotStore.getState().botDetailInfo?.channel === 'o1Math') submit()
  }
  const disabled = isLocked || isAnswering
  // The lock comes first, as its choice has to be made before anything can be typed. With files
  // attached the field shows no placeholder.
  const placeholder = (): string => {
    if (isLocked) return '请先在上面选一项'
    if (isAnswering) return '回答结束后可以继续输入'
    return hasFiles ? '' : placeholderAfter(chat.mergedList[0], hint)
  }
  // One set of props for all added controls, so each place gets the same state and refs.
  const controls: ControlProps = { chat, disabled, input, voice }
  return (
    <div>
      {!chat.conversationStarted && (
        // whatever is chosen there, the question comes next
        <div className={css.welcome} onClick={() => input.current?.focus()}>
          <FunctionButtonBar onChoose={chooseCapability} />
        </div>
      )}
      <Controls at="above" {...controls} />
      <ComposerBox
        isAnswering={isAnswering}
        onFiles={(files) => !disabled && takeFiles(files)}
        takesDrops={!disabled}
        chips={
          <>
            {hasFiles && <ComposerFileList {...controls} />}
            <Controls at="attachments" {...controls} />
            <Quote onRemoved={() => input.current?.focus()} />
          </>
        }
        tools={
          <>
            <MoreActionsMenu open={menuOpen} onOpenChange={setMenuOpen} disabled={disabled}>
              <UploadEntry onAdded={() => input.current?.focus()} />
              {solvesProblems ? (
                <MenuEntry icon="picture" label="上传题目图片" onClick={() => void chooseProblemPhoto()} />
              ) : (
                <ImageUploadButton onAdded={handlePictures} />
              )}
              <MenuEntry icon="cut" label="截图" onClick={() => tell('capture:start')} />
              <Controls at="menu" {...controls} />
              {chat.conversationStarted && <FunctionButtonBar menu onChoose={chooseCapability} />}
            </MoreActionsMenu>
            {chat.conversationStarted && <ChosenCapability onLeft={() => input.current?.focus()} />}
            {solvesProblems && <AnswerMode />}
          </>
        }
        actions={
          <>
            <Controls at="tools" {...controls} />
            <SendControl
              isAnswering={isAnswering}
              isBusy={isBusy}
              isLocked={isLocked}
              onSend={submit}
              onStop={chat.stopAnswer}
            />
          </>
        }
        below={<Controls at="below" {...controls} />}
      >
        <QuestionInput ref={input} placeholder={placeholder()} readOnly={disabled} onSubmit={submit} />
      </ComposerBox>
      {solvesProblems && <MathProblemUpload onAdded={handlePictures} onClosed={() => input.current?.focus()} />}
    </div>
  )
}

/**
 * Kept outside the component: an atom created while drawing would be a different one each time,
 * and useAtomValue would have to subscribe anew.
 */
const noHint = atom('')

/**
 * Asks for details only if the newest record is an answer whose report has something to confirm,
 * offers no life and has no text yet. Once text arrives, the usual placeholder returns: the room's
 * hint, or the general one if the hint is empty.
 */
function placeholderAfter(newest: ChatRecord | undefined, hint: string): string {
  const usual = hint || '发消息或语音说话'
  if (newest?.origin !== 'resp' || newest.protocolType !== 1) return usual
  const { confirm, offersLife, text } = readReport(newest)
  // before a report is written, its details are asked for
  return confirm !== '' && !offersLife && text === '' ? '请在此处补充细节：' : usual
}

/**
 * Draws what the rooms put at one place, or nothing, not even a wrapper, if that place isn't
 * given. The place's name is also the name of its CSS class.
 */
function Controls({
  at,
  ...props
}: ControlProps & {
  /**
   * The excluded entries are not lists of components to draw; AskWindow and the sender read them
   * directly.
   */
  at: Exclude<keyof ComposerPlaces, 'preparations' | 'beforeQuestion' | 'hasWorkflowOptions' | 'hint'>
}) {
  const controls = props.chat.places?.[at]
  if (!controls) return null
  return (
    <div className={css[at]}>
      {controls.map((Control, index) => (
        <Control key={index} {...props} />
      ))}
    </div>
  )
}
