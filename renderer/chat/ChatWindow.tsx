/*
 * Puts the chat page together: useChatPage gives the page object, hooks add sharing, feedback,
 * pictures and reports, and GeneralChatConversation draws the session with the pieces it gets from
 * here. Questions asked from within the conversation reach the same handleSendBtnClick as those of
 * the composer, by way of two contexts. What depends on the page alone is made once and kept,
 * while the render functions are made anew and so follow the hooks.
 */
import { useState } from 'react'
import { AnswerPlacesContext, AskForLife, CitedSources, FeedbackWindow } from '../answers'
import { type Question, useChat, gatherQuestion } from '../conversation'
import css from './ChatWindow.module.css'
import { ChatComposer } from './ChatComposer'
import { HistoryFailure } from './HistoryFailure'
import { LegacyActions } from './actions/LegacyActions'
import { useTurnSharing } from './actions/sharing/useTurnSharing'
import { ReadingActions, TurnActions } from './actions/TurnActions'
import { handleSendBtnClick } from './handleSendBtnClick'
import { useChatPage } from './useChatPage'
import { useAiCharacterStore } from '../conversationList'
import { greetAiCharacter } from './companion'
import { usePictureViewer } from './usePictureViewer'
import type { ChatWindowProps } from './chatWindowProps'
import { GeneralChatConversation } from './GeneralChatConversation'
import { Beginnings } from './welcome/Beginnings'
import { AgentBackground } from './widgets/companions/AgentBackground'
import { AiCharacterAnswer } from './widgets/companions/AiCharacterAnswer'
import { AskHereContext } from './widgets/companions/askHere'
import { useCreateAgentPrompt } from './widgets/companions/CreateAgentPrompt'
import { NicknameModal } from './widgets/companions/NicknameModal'
import { QuestionWithOrigin } from './widgets/companions/OriginDialogViewer'
import { Story } from './widgets/companions/StoryRolePicker'
import { useCareerReport } from './widgets/companions/useCareerReport'
import { CompanionBar } from './widgets/companions/CompanionBar'
import { useTurnFeedbackModal } from './actions/feedback/useTurnFeedbackModal'
import { GoingOn } from './widgets/goingOn/GoingOn'

/** The chat page: the open conversation with its composer. */
export function ChatWindow(props: ChatWindowProps) {
  const page = useChatPage(props)
  // Also the key of FeedbackWindow, so another conversation gets a new window and nothing half
  // filled in is carried over.
  const chatId = useChat(page.session, (state) => state.chatId)
  const feedback = useTurnFeedbackModal()
  // Its toolbar takes the composer's place while answers are being chosen. When it is null or
  // undefined, the composer comes back.
  const sharing = useTurnSharing(page.session, props.places?.createBook)
  const pictures = usePictureViewer()
  const createAgent = useCreateAgentPrompt()
  const career = useCareerReport(page)
  // Chooses what stands below answers of the older protocol: AiCharacterAnswer or LegacyActions.
  // Turns get TurnActions either way.
  const isWithCharacter = useAiCharacterStore(({ isAiMode }) => isAiMode)
  // React skips an element that is the same object as before, so drawing the window again doesn't
  // draw the composer; that follows the session by its own subscriptions. The element keeps the
  // page of the first render, so useChatPage must give the same one as long as the window lives.
  // What the composer reads from page.desk is read anew when it renders for a reason of its own.
  const [composer] = useState(() => <ChatComposer page={page} />)
  const [beginnings] = useState(() => <Beginnings page={page} />)
  const [goingOn] = useState(() => (
    <>
      <HistoryFailure page={page} />
      <GoingOn page={page} />
      <Story />
    </>
  ))
  // React calls the outer function once and keeps the inner one. The context value thus stays the
  // same, and those who use it aren't rendered again because of it.
  const [askHere] = useState(() => (question: Question) => handleSendBtnClick(page, question))
  // With giveBack in the question, takeBack of the page calls it instead of returning the text to
  // the composer, so a question that didn't go comes back to the place where it was asked.
  const [askForLife] = useState(
    () => (text: string, giveBack: () => void) =>
      handleSendBtnClick(page, { ...gatherQuestion(text), deepReport: 'life-skill-mbti', giveBack }),
  )
  return (
    <AnswerPlacesContext value={props.places?.answers ?? noPlaces}>
      <AgentBackground className={css.page}>
        <CompanionBar />
        <div className={css.conversation}>
          <AskForLife value={askForLife}>
            <AskHereContext value={askHere}>
              <GeneralChatConversation
                session={page.session}
                composer={sharing.toolbar ?? composer}
                feedback={feedback.element}
                onCodeClick={pictures.handleClick}
                renderActions={(turn) => (
                  <TurnActions page={page} turn={turn} feedback={feedback} onShare={sharing.start} />
                )}
                renderStreamingActions={(text) => <ReadingActions text={text} />}
                renderLegacyActions={(answer, index) =>
                  isWithCharacter ? (
                    <AiCharacterAnswer
                      page={page}
                      answer={answer}
                      index={index}
                      openShare={sharing.openShare}
                      createReportProp={career.createReport}
                      isReporting={career.isReporting}
                    />
                  ) : (
                    <LegacyActions page={page} answer={answer} index={index} onShare={sharing.openShare} />
                  )
                }
                renderRequestContent={(request) =>
                  request.jumpNormalReqId ? <QuestionWithOrigin request={request} session={page.session} /> : undefined
                }
                beginnings={beginnings}
                goingOn={goingOn}
                renderRequestSelection={sharing.renderRequestSelection}
                renderLegacySelection={sharing.renderLegacySelection}
              />
            </AskHereContext>
          </AskForLife>
        </div>
        <CitedSources conversation={chatId} hasPreview />
        <FeedbackWindow key={chatId} session={page.session} onDislike={createAgent.offer} />
        {createAgent.element}
      </AgentBackground>
      {/* dialogs stand over the whole page, and look like it */}
      {sharing.dialog}
      {career.element}
      <NicknameModal doAiGreet={() => void greetAiCharacter(page)} />
      {props.places?.dialogs?.map((Dialog, index) => (
        <Dialog key={index} page={page} />
      ))}
    </AnswerPlacesContext>
  )
}

/**
 * One object for all renders: a new one each time would change the context value and render its
 * users again.
 */
const noPlaces = {}
