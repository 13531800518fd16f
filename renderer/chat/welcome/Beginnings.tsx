/*
 * Decides whether an empty conversation offers ways to begin, and which. In general mode it shows
 * the feature cards and a button to more agents; otherwise the cards are told to be invisible and
 * the special pane takes the button's place. A click on a card or an example acts on the page it
 * was given.
 */
import { useAtomValue } from 'jotai'
import { lazy, Suspense } from 'react'
import { useChat } from '../../conversation'
import { hasOpened } from '../../shell/hasOpened'
import { ask } from '../../shell/host'
import { Icon } from '../../shell/ui/marks/Icon'
import { PaneBoundary } from '../../shell/ui/page/PaneBoundary'
import type { ChatPage } from '../ChatPage'
import { isEmptyChat } from '../isEmptyChat'
import css from './Beginnings.module.css'
import { FeatureCards } from './FeatureCards'
import { handleFeatureCardClick } from './handleFeatureCardClick'
import { specialPageTypeAtom } from './state'
import { useFeatureCards } from './useFeatureCards'
import { useIsDue, useIsGeneral, useIsWithCompanion } from './useIsGeneral'

/**
 * The pane's code is fetched when it is first drawn. lazy wants a default export, so the named one
 * is wrapped as such.
 */
const SpecialPane = lazy(async () => ({ default: (await import('./SpecialPane')).SpecialPane }))

/** Ways to begin, under the composer: what the assistant can do, or examples for the chosen capability. */
export function Beginnings({ page }: { page: ChatPage }) {
  const cards = useFeatureCards()
  const isEmpty = useChat(page.session, isEmptyChat)
  const isGeneral = useIsGeneral()
  const isWithCompanion = useIsWithCompanion()
  const isDue = useIsDue()
  const pane = useAtomValue(specialPageTypeAtom)
  // This return stands below all the hooks, because React needs the same hooks to run on every
  // render.
  if (!isDue || !isEmpty || isWithCompanion) return null
  // Suspense has no fallback, so the pane's place stays empty while its code loads.
  return (
    <div className={css.beginnings}>
      <PaneBoundary shown={pane}>
        <FeatureCards
          cards={cards}
          visible={isGeneral}
          onFunctionClick={(...clicked) => handleFeatureCardClick(page, ...clicked)}
        />
        {isGeneral ? (
          <button type="button" className={css.more} onClick={() => void hasOpened(ask('open:agent-center'))}>
            更多智能体
            <Icon name="chevron" size={16} />
          </button>
        ) : (
          <Suspense>
            <SpecialPane
              changeInput={(text, blank) => page.writePrompt(text, blank)}
              readingHistory={page.desk.places?.readingHistory}
              slideTemplates={page.desk.places?.slideTemplates}
              hasWritingEditor={page.desk.places?.writingEditor !== undefined}
            />
          </Suspense>
        )}
      </PaneBoundary>
    </div>
  )
}
