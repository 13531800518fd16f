import { useState } from 'react'
import css from './ChatWindow.module.css'
import { ChatComposer } from './ChatComposer'
import { HistoryFailure } from './HistoryFailure'
import { LegacyActions } from './actions/LegacyActions'
import { useTurnSharing } from './actions/sharing/useTurnSharing'
import { ReadingActions, TurnActions } from './actions/TurnActions'
import { gatherQuestion } from './composer/gatherQuestion'
import { handleSendBtnClick } from './handleSendBtnClick'
import { useChatPage } from './useChatPage'
import { AnswerPlacesContext, AskForLife, CitedSources, FeedbackWindow, useChat } from '../conversation'
import { usePictureViewer } from './usePictureViewer'
import type { ChatWindowProps } from './chatWindowProps'
import { GeneralChatConversation } from './GeneralChatConversation'
import { Beginnings } from './welcome/Beginnings'
import { CompanionBar } from './widgets/CompanionBar'
import { useTurnFeedbackModal } from './actions/feedback/useTurnFeedbackModal'
import { GoingOn } from './widgets/goingOn/GoingOn'

/** The chat page: the open conversation with its composer. */
export function ChatWindow(props: ChatWindowProps) {
  const page = useChatPage(props)
  const chatId = useChat(page.session, (state) => state.chatId)
  const feedback = useTurnFeedbackModal()
  const sharing = useTurnSharing(page.session)
  const pictures = usePictureViewer()
  const [composer] = useState(() => <ChatComposer page={page} />)
  const [beginnings] = useState(() => <Beginnings page={page} />)
  const [goingOn] = useState(() => <GoingOn page={page} />)
  const [askForLife] = useState(
    () => (text: string) => handleSendBtnClick(page, { ...gatherQuestion(text), deepReport: 'life-skill-mbti' }),
  )
  return (
    <AnswerPlacesContext value={props.places?.answers ?? noPlaces}>
      <div className={css.page}>
        <HistoryFailure page={page} />
        <CompanionBar />
        <div className={css.conversation}>
          <AskForLife value={askForLife}>
            <GeneralChatConversation
              session={page.session}
              composer={sharing.toolbar ?? composer}
              feedback={feedback.element}
              beginnings={beginnings}
              goingOn={goingOn}
              onCodeClick={pictures.handleClick}
              renderActions={(turn) => (
                <TurnActions page={page} turn={turn} feedback={feedback} onShare={sharing.start} />
              )}
              renderStreamingActions={(text) => <ReadingActions text={text} />}
              renderLegacyActions={(answer, index) => (
                <LegacyActions page={page} answer={answer} index={index} onShare={sharing.openShare} />
              )}
              renderRequestSelection={sharing.renderRequestSelection}
              renderLegacySelection={sharing.renderLegacySelection}
            />
          </AskForLife>
        </div>
        {sharing.dialog}
        <CitedSources conversation={chatId} hasPreview />
        <FeedbackWindow key={chatId} session={page.session} />
        {props.places?.dialogs?.map((Dialog, index) => (
          <Dialog key={index} page={page} />
        ))}
      </div>
    </AnswerPlacesContext>
  )
}

const noPlaces = {}
