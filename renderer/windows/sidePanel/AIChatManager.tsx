/*
 * Draws the assistant's panel and links one AiChatPanel to its surroundings. The components read
 * its session through useChat and pass presses back to its methods. The hook at the end makes the
 * panel, subscribes it to answers and to the host's pushes, and undoes this at unmount. While
 * nobody is signed in, the conversation is hidden but stays mounted, and an invitation to sign in
 * shows instead.
 */
import { memo, useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { ConversationViewport } from '../../answers'
import { type ChatState, followAnswers, isBusy, loadDeviceGuard, useChat } from '../../conversation'
import { onceIdle } from '../../conversationList'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { ProductLogo } from '../../shell/ui/marks/ProductLogo'
import { ask, onPush } from '../../shell/host'
import { useSignedIn } from '../../shell/state/signedIn'
import css from './AIChatManager.module.css'
import { AiChatAskBox } from './AiChatAskBox'
import { AiChatPanel } from './AiChatPanel'
import { PanelEdge } from './PanelEdge'
import { PanelTurns } from './PanelTurns'

const EXAMPLES = ['有哪些适合新手的股票投资学习资料？', '头戴式显示设备的市场前景如何？', '分析一家零售集团的发展前景']

/** The assistant beside a web page. */
export default memo(function AIChatManager() {
  const panel = useAiChatPanel()
  const questions = useChat(panel.session, countQuestions)
  // Serves as the key of the ask box: when it changes, React throws the box away and builds
  // another, with a new input element.
  const accountChanges = useStore(panel.accountChanges)
  const isSignedIn = useSignedIn()
  return (
    <main className={css.panel}>
      <header className={css.title}>
        <ProductLogo width={17} height={20} />
        <h1>BranticOndrel，每个人的AI助理</h1>
        <IconButton icon="close" label="关闭" onClick={() => void panel.closePanel()} />
      </header>
      {/* it waits for its account */}
      <div className={css.body} data-conversation-typography hidden={!isSignedIn}>
        <ConversationViewport className={css.conversation} followKey={questions} empty={questions === 0}>
          {questions === 0 && <Welcome onAsk={(text) => void panel.handleSendBtnClick({ text })} />}
          <PanelTurns panel={panel} />
        </ConversationViewport>
        <AiChatAskBox key={accountChanges} panel={panel} />
      </div>
      {!isSignedIn && <SignedOut />}
      <footer className={css.footer}>内容由OndrelAI生成</footer>
      <Announcement panel={panel} />
      <PanelEdge />
    </main>
  )
})

/**
 * Adds the turns, the live question if there is one, and the requests in mergedList. Two turns, a
 * live one, and a mergedList of one request with its answer give 2 + 1 + 1 = 4.
 */
const countQuestions = ({ turns, mergedList, live }: ChatState): number =>
  turns.length + Number(live !== null) + mergedList.filter(({ origin }) => origin === 'req').length

/**
 * A press asks the example at once, passing its text along, so the ask box isn't involved.
 */
const Welcome = ({ onAsk }: { onAsk: (question: string) => void }) => (
  <section className={css.welcome}>
    <h2>您好！有什么可以帮您的呢？</h2>
    {EXAMPLES.map((question) => (
      <button key={question} type="button" onClick={() => onAsk(question)}>
        {question}
      </button>
    ))}
  </section>
)

const SignedOut = () => (
  <section className={`${css.welcome} ${css.signedOut}`}>
    <h2>登录后就能在网页旁提问</h2>
    <button type="button" onClick={() => void ask('open:home', 'no-reload')}>
      去登录
    </button>
  </section>
)

/** Tells screen readers how the answer is getting on, since its text isn't read out piece by piece. */
function Announcement({ panel }: { panel: AiChatPanel }) {
  const complete = !useChat(panel.session, isBusy)
  // Without questions the status stays empty; otherwise an untouched panel would announce that an
  // answer has ended.
  const hasTurns = useChat(panel.session, countQuestions) > 0
  return (
    <p role="status" className="visually-hidden">
      {hasTurns && (complete ? '回答已结束' : '回答中...')}
    </p>
  )
}

function useAiChatPanel(): AiChatPanel {
  const [panel] = useState(() => new AiChatPanel())
  useEffect(() => {
    // a question without it goes all the same
    loadDeviceGuard().catch((error: unknown) => console.warn('The device guard did not load', error))
    // The push below tells of later changes only, so the first account is handled by hand.
    void panel.handleSessionChange()
    let wasBusy = false
    // Called at each change of the session, but only the step from busy to idle counts the
    // branches. Busy, busy, idle leads to one call, at the last; wasBusy must therefore be updated
    // after the test.
    const countWhenDone = (): void => {
      const isNowBusy = isBusy(panel.session.state)
      if (wasBusy && !isNowBusy) void panel.countBranches()
      wasBusy = isNowBusy
    }
    const ends = [
      panel.session.subscribe(countWhenDone),
      followAnswers(panel.session, 'panel'),
      onPush('side-panel:quote', (text) => panel.takeQuote(text)),
      onPush('desk:conversations-changed', (deleted = [], asked) => {
        panel.leaveDeleted(deleted)
        // Acts only when the question was asked in the conversation shown here. The first test
        // keeps two empty ids from passing as a match.
        if (asked && asked === panel.session.state.chatId) onceIdle(() => void panel.showNewest())
      }),
      onPush('statistics:session-changed', () => void panel.handleSessionChange()),
    ]
    return () => {
      for (const end of ends) end()
      panel.conversation.leave()
    }
  }, [panel])
  return panel
}
