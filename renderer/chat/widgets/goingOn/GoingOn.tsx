import { useAtomValue } from 'jotai'
import { type CSSProperties, useState } from 'react'
import { type ChatState, firstText, isBusy, useChat, gatherQuestion } from '../../../conversation'
import { openLink } from '../../../shell/openLink'
import { persistedLocale } from '../../../shell/texts/locale'
import { Icon } from '../../../shell/ui/marks/Icon'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import { pickRandomCases } from '../../../shell/utilities'
import type { ChatPage } from '../../ChatPage'
import { handleSendBtnClick } from '../../handleSendBtnClick'
import { STARTER_QUESTIONS } from '../../welcome/starterQuestions'
import { QuestionList } from '../QuestionList'
import css from './goingOn.module.css'
import { recommendedAtom } from './recommendQuestions'

/** Below the newest answer: what could come next. */
export function GoingOn({ page }: { page: ChatPage }) {
  const isResting = useChat(page.session, (state) => state.chatId !== '' && !isBusy(state) && !state.history.loading)
  const isEnabled = useChat(page.session, (state) => state.enabled)
  const newest = useChat(page.session, newestAnswer)
  const recommended = useAtomValue(recommendedAtom)
  if (!isResting) return null
  if (!isEnabled) return <NewTopicSuggestions onAsk={(text) => page.desk.createNewDialog(text)} />

  const guide = newest?.guide
  const fresh = recommended?.sid === newest?.sid ? recommended : null
  return (
    <>
      {guide && <BrowserPluginBanner config={guide} />}
      {fresh && (
        <RecommendQuestionList
          questions={guide ? (fresh.questions?.slice(0, 2) ?? null) : fresh.questions}
          onAsk={(text) => void handleSendBtnClick(page, gatherQuestion(text))}
        />
      )}
    </>
  )
}

const newestAnswer = ({ mergedList: [newest] }: ChatState) => (newest?.origin === 'resp' ? newest : undefined)

interface QuestionsProps {
  questions: readonly string[]
  onAsk: (question: string) => void
}

const Questions = ({ questions, onAsk }: QuestionsProps) => (
  <QuestionList
    label="可以接着问"
    questions={questions.map((text) => ({ text }))}
    asks
    onPick={(index) => onAsk(questions[index]!)}
  />
)

function RecommendQuestionList({ questions, onAsk }: { questions: string[] | null } & Pick<QuestionsProps, 'onAsk'>) {
  if (!questions) return <LoadingRows count={3} label="正在想接下来的问题" />
  return questions.length > 0 && <Questions questions={questions} onAsk={onAsk} />
}

function NewTopicSuggestions({ onAsk }: Pick<QuestionsProps, 'onAsk'>) {
  const [questions] = useState(() => pickRandomCases(STARTER_QUESTIONS).map((texts) => texts[persistedLocale]))
  return (
    <section aria-label="新话题推荐" className={css.topics}>
      <p>换个话题继续聊</p>
      <h2>新话题推荐</h2>
      <Questions questions={questions} onAsk={onAsk} />
    </section>
  )
}

/** What the service recommends with an answer. */
function BrowserPluginBanner({ config }: { config: Record<string, unknown> }) {
  const { color, icon, title, text, redirect } = config
  if (!title) return null
  return (
    <button
      type="button"
      className={css.banner}
      title={firstText(text)}
      style={{ '--banner-color': firstText(color) || undefined } as CSSProperties}
      onClick={() => openLink(firstText(redirect))}
    >
      <span aria-hidden>{firstText(icon)}</span>
      {firstText(title)}
      <Icon name="forward" size={16} />
    </button>
  )
}
