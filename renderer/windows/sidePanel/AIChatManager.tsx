import { memo, useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { loadDeviceGuard } from '../../chat'
import { Thinking } from '../../conversation'
import { Icon } from '../../shell/ui/Icon'
import { ProductLogo } from '../../shell/ui/ProductLogo'
import { ask, onPush } from '../../shell/host'
import { ConversationViewport } from '../../conversation'
import css from './AIChatManager.module.css'
import { AiChatAskBox } from './AiChatAskBox'
import { AiChatPanel } from './AiChatPanel'
import { PanelTurns } from './PanelTurns'

const EXAMPLES = ['有哪些适合新手的股票投资学习资料？', '头戴式显示设备的市场前景如何？', '分析一家零售集团的发展前景']

/** The assistant beside a web page. */
export default memo(function AIChatManager() {
  const panel = useAiChatPanel()
  const loading = useStore(panel.state, (state) => state.loading)
  const lastKey = useStore(panel.state, ({ turns }) => turns.at(-1)?.key)
  return (
    <main className={css.panel} data-conversation-typography>
      <header className={css.title}>
        <ProductLogo width={17} height={20} />
        <h1>BranticOndrel，每个人的AI助理</h1>
        <button type="button" aria-label="关闭" title="关闭" onClick={() => void panel.closePanel()}>
          <Icon name="close" size={15} />
        </button>
      </header>
      <ConversationViewport className={css.conversation} followKey={lastKey} empty={!lastKey}>
        {!lastKey && <Welcome onAsk={(text) => void panel.handleSendBtnClick({ text })} />}
        <PanelTurns panel={panel} />
        {loading && (
          <div className={css.waiting}>
            <Thinking text="回答中..." />
          </div>
        )}
      </ConversationViewport>
      <AiChatAskBox panel={panel} />
      <footer className={css.footer}>内容由OndrelAI生成</footer>
      <Announcement panel={panel} />
    </main>
  )
})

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

/** Tells screen readers how the answer is getting on, since its text isn't read out piece by piece. */
function Announcement({ panel }: { panel: AiChatPanel }) {
  const complete = useStore(panel.state, (state) => state.complete)
  const hasTurns = useStore(panel.state, ({ turns }) => turns.length > 0)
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
    const mirror = (): void => {
      const { loading, complete } = panel.state.getState()
      keep('right-is-answer-loading', loading)
      keep('right-is-answer-completed', complete)
    }
    mirror()
    const ends = [
      panel.state.subscribe((state, before) => {
        if (state.loading !== before.loading || state.complete !== before.complete) mirror()
      }),
      onPush('side-panel:quote', (quote) => panel.state.setState({ quote })),
      onPush('statistics:session-changed', () => void panel.handleSessionChange()),
    ]
    return () => {
      for (const end of ends) end()
      panel.supersede()
    }
  }, [panel])
  return panel
}

/** In the host's store, for other windows. */
function keep(key: string, value: boolean): void {
  ask('store:set', key, value).catch((error: unknown) => console.warn(`The host did not take "${key}"`, error))
}
