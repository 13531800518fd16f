/*
 * Offers two ways to an article: a form with the user's points, and a list of current topics. The
 * form's data goes to `ask` on submit. A clicked topic first has its category and style judged by
 * the service and then takes the same way. That judgement can be aborted by changing the tab or by
 * unmounting, after which its result and its errors are dropped.
 */
import { Segmented } from 'antd'
import { useEffect, useRef, useState } from 'react'
import type { HotTopic } from '../../../shared/service/plugins'
import { withGaps } from '../../../shared/nulls'
import { tellFailure } from '../../shell/tellFailure'
import { Icon } from '../../shell/ui/marks/Icon'
import type { DialogForm } from '../DialogForm'
import { DialogFrame } from '../DialogFrame'
import type { PluginDialogProps } from '../pluginDialogs'
import { getStrandCategoryByContent } from '../pluginsApi'
import css from './article.module.css'
import { type Article, FreeArticle } from './FreeArticle'
import { HotTopics } from './HotTopics'

const FAILURE = '创作失败，请稍后重试'
const HOT_WORDS = 800
const TABS = [
  { value: 'free', label: '自由主题创作', icon: <Icon name="file" size={16} /> },
  { value: 'hot', label: '实时热点创作', icon: <Icon name="flame" size={16} /> },
]

/** Writes an article from the user's own points, or about what is being talked about. */
export function OperationArticleModal({ isOpen, ask, onClose }: PluginDialogProps) {
  const [tab, setTab] = useState('free')
  const free = useRef<DialogForm<Article>>(null)
  /** The topic that is being judged. */
  const judging = useRef<AbortController>(undefined)
  const [isCreating, setCreating] = useState(false)
  useEffect(() => () => judging.current?.abort('The dialog was closed'), [])

  // A free article has an empty title, so its points become the question; a topic is asked by its
  // title.
  const create = (article: Article): void => ask({ text: article.title || article.content, article, failure: FAILURE })

  const write = async ({ title, content = '' }: HotTopic): Promise<void> => {
    // One judgement at a time: further clicks do nothing until it has ended.
    if (isCreating) return
    // The signal is kept locally, so each run checks its own, whatever the ref holds later.
    const { signal } = (judging.current = new AbortController())
    setCreating(true)
    try {
      // A category or style that is missing becomes empty, as if none was chosen.
      const [category = '', style = ''] = withGaps(await getStrandCategoryByContent({ title, content }, signal))
      // An answer may still arrive after the abort; without this check it would send a question
      // that the user has left.
      if (!signal.aborted) create({ title, content, category, style, fileId: '', expectWordNum: HOT_WORDS })
    } catch (error) {
      if (!signal.aborted) tellFailure(error, FAILURE)
    }
    // Reached after an abort, too, so the topics can be used again.
    setCreating(false)
  }
  /** Whoever turns to the other form goes on there. */
  const turnTo = (next: string): void => {
    judging.current?.abort('The user does something else')
    setTab(next)
  }
  const submit = (): void => {
    // On the tab of topics a submit does nothing. In the form, `getData` has already told the user
    // what is missing.
    const article = tab === 'free' && free.current?.getData()
    if (article) create(article)
  }
  return (
    <DialogFrame
      title={<Segmented className={css.tabs} aria-label="创作方式" options={TABS} value={tab} onChange={turnTo} />}
      width={681}
      isOpen={isOpen}
      onClose={onClose}
      onSubmit={submit}
    >
      {/* both stay: one holds what is typed, and each look at the other would show other topics */}
      <div className={css.forms}>
        <div inert={tab !== 'free'} className={css.free}>
          <FreeArticle ref={free} />
        </div>
        <div inert={tab !== 'hot'}>
          <HotTopics isCreating={isCreating} onPick={(topic) => void write(topic)} />
        </div>
      </div>
    </DialogFrame>
  )
}
