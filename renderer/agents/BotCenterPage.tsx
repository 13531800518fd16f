/*
 * Puts together the market page: the range, the categories, the search field and the list that
 * follows from them. The view lives in `viewAtom` and the chosen category in the bot store; from
 * both a single `query` is derived, which decides what `AgentGrid` loads. The handlers keep the
 * two in step, so a change of range, category or search should go through them rather than set one
 * alone. The featured home stands apart and doesn't use the query.
 */
import { Button, Segmented } from 'antd'
import { useAtom } from 'jotai'
import { useEffect, useRef, useState, type FormEvent } from 'react'
import type { BotMarketItem } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import { useBotStore } from '../conversationList'
import { haveSeenUpdate, resetUpdateTip, useWebAppUpdateTipStore } from '../shell/state/updateTips'
import { Chips } from '../shell/ui/page/Chips'
import { Icon } from '../shell/ui/marks/Icon'
import { PageHeader } from '../shell/ui/page/PageHeader'
import { SearchField } from '../shell/ui/page/SearchField'
import type { AgentQuery } from './agentPages'
import { AgentGrid } from './AgentGrid'
import { ACTIVITIES } from './agentsApi'
import css from './agents.module.css'
import { BotBanners } from './BotBanners'
import { handleMarketItemClick } from './openAgent'
import { useReturn, type View, viewAtom } from './place'
import { RecommendHome } from './RecommendHome'
import { RecomendSection } from './RecomendSection'
import { jumpMiravelBotCenter } from './specialAgents'
import { agentTexts as texts, titleOf } from './texts'

/** When the activities were last made new. */
const ACTIVITIES_CHANGED = 1_746_598_183_598
/**
 * Stands among the category keys as a chip value, so it must not equal any of them written as
 * text.
 */
const FEATURED = 'featured'
/** What an empty search shows: agents for writing. */
const EMPTY_SEARCH = 3

/**
 * The tip is reset, marked as seen and looked up under this name, so all three must build it here.
 */
const tipOf = (key: Id): string => `botCategory${key}`

/** The market of agents and characters, in a tab of its own. */
export function BotCenterPage() {
  const [{ isMine, mine, isFeatured, sought }, setView] = useAtom(viewAtom)
  // Merges into the newest view, so two changes in a row don't overwrite each other.
  const show = (change: Partial<View>): void => setView((view) => ({ ...view, ...change }))
  /** A new value gives an empty search field. */
  const [searchKey, setSearchKey] = useState(0)
  const page = useRef<HTMLElement>(null)
  useReturn(page)
  const { curBotType, setCurBotType, botTypeList } = useBotStore()
  const tips = useWebAppUpdateTipStore()

  useEffect(() => resetUpdateTip([tipOf(ACTIVITIES)], ACTIVITIES_CHANGED), [])

  // Clearing `sought` alone would leave the typed text standing, since `AgentSearch` holds its own
  // copy. The raised key mounts a new field, which starts empty.
  const endSearch = (change: Partial<View>): void => {
    setSearchKey((key) => key + 1)
    show({ ...change, sought: '' })
  }
  // Also called by the featured home, so leaving it is part of the change.
  const showCategory = (key: Id): void => {
    if (Number(key) === ACTIVITIES) haveSeenUpdate(tipOf(key))
    setCurBotType(key)
    endSearch({ isFeatured: false })
  }
  // A search covers the whole market, so it leaves one's own agents and the featured home. With a
  // text the category becomes '', which selects no chip; with an empty text it becomes 3 and that
  // category is listed.
  const handleSearch = (text: string): void => {
    show({ isMine: false, isFeatured: false, sought: text })
    setCurBotType(text ? '' : EMPTY_SEARCH)
  }
  // After a search the category is '', whose number is 0, so the featured home is chosen;
  // otherwise the market would come back with no category to list. A category such as 4 is kept.
  const handleRange = (toMine: boolean): void => {
    // what was found isn't kept
    endSearch({ isMine: toMine, ...(!Number(curBotType) && { isFeatured: true }) })
  }
  // The second argument is true only for items from a category or a search of the market.
  const open = (item: BotMarketItem): void => void handleMarketItemClick(item, !isMine && !isFeatured)

  // The order counts: one's own lists come before a search, and a search before the category.
  const query: AgentQuery = isMine
    ? { kind: mine }
    : sought
      ? { kind: 'search', text: sought }
      : { kind: 'category', type: curBotType }
  // The entry with key -3 gets no chip. A tip is a text with commas whose second part marks news:
  // 'a,1' gives the mark, 'a,0' or no tip doesn't. Keys become text for the chips and are turned
  // back with `Number`, so they must be numeric.
  const categories = [
    { value: FEATURED, label: texts.botTypeFeatured },
    ...botTypeList
      .filter(({ key }) => Number(key) !== -3)
      .map(({ key, name }) => ({
        value: String(key),
        label: titleOf(name),
        isNew: tips[tipOf(key)]?.split(',')[1] === '1',
      })),
  ]
  // The grid's key is the whole query as text, so any change of kind, text or type mounts a new
  // grid that starts from its first page.
  return (
    <main ref={page} className={css.page}>
      <div>
        <PageHeader title="智能体广场">
          <Segmented
            aria-label="范围"
            value={isMine}
            onChange={handleRange}
            options={[
              { value: false, label: texts.botExplore },
              { value: true, label: texts.myAgents },
            ]}
          />
          <AgentSearch key={searchKey} sought={sought} onSearch={handleSearch} />
          <Button icon={<Icon name="plus" size={16} />} onClick={() => jumpMiravelBotCenter({ operation: 'create' })}>
            {texts.botCreateCenter}
          </Button>
        </PageHeader>
        {isMine ? (
          <Chips
            label={texts.myAgents}
            value={mine}
            onChange={(list) => show({ mine: list })}
            options={[
              { value: 'favorites', label: texts.botWorkspace },
              { value: 'own', label: texts.myCreatingBot },
            ]}
          />
        ) : (
          <Chips
            label="分类"
            value={isFeatured ? FEATURED : String(curBotType)}
            onChange={(key) => (key === FEATURED ? endSearch({ isFeatured: true }) : showCategory(Number(key)))}
            options={categories}
          />
        )}
        {!isMine && isFeatured ? (
          <RecommendHome handleOperate={open} changeBotType={showCategory} />
        ) : (
          <>
            {query.kind === 'category' && (
              <>
                <BotBanners botType={query.type} />
                <RecomendSection key={query.type} typeKey={query.type} onOpen={open} />
              </>
            )}
            <AgentGrid key={JSON.stringify(query)} query={query} onOpen={open} />
          </>
        )}
      </div>
    </main>
  )
}

/** Holds what is typed, so that a key doesn't draw the lists again. */
function AgentSearch({ sought, onSearch }: { sought: string; onSearch: (text: string) => void }) {
  // `sought` only gives the first value, for instance when the page is opened again during a
  // search. Later changes of it don't reach the field.
  const [typed, setTyped] = useState(sought)
  const handleSubmit = (event: FormEvent): void => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    // Blanks alone count as an empty search.
    onSearch(typed.trim())
  }
  const handleChange = (text: string): void => {
    setTyped(text)
    // Emptying the field ends a search that is on, without waiting for Enter. If none is on,
    // nothing happens; otherwise deleting a text never sent would move the user out of the present
    // category.
    if (!text && sought) onSearch('')
  }
  return (
    <form role="search" className={css.search} onSubmit={handleSubmit}>
      <SearchField label={texts.botSearch} value={typed} onChange={handleChange} />
    </form>
  )
}
