import conversation from './conversation.module.css'
import css from './ConversationSkeleton.module.css'

/** Stands in for a conversation screen that loads. `contentOnly` leaves out the heading and the composer. */
export function ConversationSkeleton({ contentOnly = false }: { contentOnly?: boolean }) {
  return (
    <div role="status" aria-label="正在加载对话" aria-busy="true" className={css.skeleton}>
      {contentOnly ? <Exchange /> : <Welcome />}
    </div>
  )
}

const Exchange = () => (
  <div aria-hidden="true" className={css.content}>
    <i className={css.question} />
    <div className={css.lines}>
      <i style={{ width: '92%' }} />
      <i style={{ width: '78%' }} />
      <i style={{ width: '54%' }} />
    </div>
  </div>
)

/** Heading and composer where they will stand; what comes below differs with the mode. */
const Welcome = () => (
  <div aria-hidden="true" className={conversation.conversation} data-empty>
    <header className={conversation.welcome}>
      <h1>
        <i className={css.heading} />
      </h1>
      <p>
        <i className={css.note} />
      </p>
    </header>
    <div className={`${css.composer} ${conversation.column}`}>
      <i className={css.tool} />
      <i className={css.tool} />
    </div>
  </div>
)
