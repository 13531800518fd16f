import css from './ConversationSkeleton.module.css'

/** Stands in for a conversation screen that loads. `contentOnly` leaves out the heading and the composer. */
export function ConversationSkeleton({ contentOnly = false }: { contentOnly?: boolean }) {
  return (
    <div role="status" aria-label="正在加载对话" aria-busy="true" className={css.skeleton}>
      <div aria-hidden="true" className={contentOnly ? css.content : css.welcome}>
        {contentOnly ? <Exchange /> : <Welcome />}
      </div>
    </div>
  )
}

function Exchange() {
  return (
    <>
      <i className={css.question} />
      <div className={css.lines}>
        <i style={{ width: '92%' }} />
        <i style={{ width: '78%' }} />
        <i style={{ width: '54%' }} />
      </div>
    </>
  )
}

function Welcome() {
  return (
    <>
      <i className={css.heading} />
      <div className={css.row}>
        <i className={css.chip} />
        <i className={css.chip} />
        <i className={css.chip} />
      </div>
      <div className={css.composer}>
        <i className={css.tool} />
        <i className={css.tool} />
        <i className={css.tool} />
        <i className={css.tool} />
      </div>
      <div className={css.suggestions}>
        <i style={{ width: '62%' }} />
        <i style={{ width: '70%' }} />
        <i style={{ width: '56%' }} />
      </div>
    </>
  )
}
