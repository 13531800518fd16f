/*
 * Shows the market's front page: large covers from the `top` sections, then the other sections as
 * grids of cards. One request feeds two things, the sections on the page and the category list in
 * the bot store, which the page reads back to decide which sections get a button to their full
 * list. Opening an item and changing the category are both left to the parent.
 */
import type { BotMarketItem, FeaturedSection } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import { useBotStore } from '../conversationList'
import { Avatar } from '../shell/ui/things/Avatar'
import { Card } from '../shell/ui/page/Card'
import { Section } from '../shell/ui/page/Section'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { Picture } from '../shell/ui/things/Picture'
import { keyOf, withoutEmpty } from './agentPages'
import { getBotRecommendByClassify } from './agentsApi'
import css from './agents.module.css'
import { LoadingCards } from './LoadingCards'
import { MarketCard } from './MarketCard'
import { agentTexts as texts, titleOf } from './texts'
import { useLoaded } from '../shell/useLoaded'

interface RecommendHomeProps {
  handleOperate: (item: BotMarketItem) => void
  changeBotType: (key: Id) => void
}

/** They are the market's categories as well. */
async function loadFeatured(): Promise<FeaturedSection[]> {
  const sections = (await getBotRecommendByClassify()) ?? []
  // A category needs a title and a key that is a number other than 0: `refKey` '12' is kept as 12,
  // while 0, a missing key or plain text is dropped.
  const categories = sections
    .filter(({ refKey, title }) => Number(refKey) && title)
    .map(({ refKey, title }) => ({ key: Number(refKey), name: title }))
  // An answer without usable categories leaves the stored list as it was. The categories come from
  // the sections before blocked items are taken out, so one whose agents are all blocked is still
  // offered.
  if (categories.length > 0) useBotStore.getState().setBotTypeList(categories)
  return withoutEmpty(sections)
}

/** What the service recommends of everything. */
export function RecommendHome({ handleOperate, changeBotType }: RecommendHomeProps) {
  const { value: sections, isFailed, retry } = useLoaded(loadFeatured)
  const categories = useBotStore(({ botTypeList }) => botTypeList)
  // Failure comes before the check for missing sections, which would otherwise show the loading
  // cards for a request that has already ended.
  if (isFailed) {
    return <StateNotice kind="failed" title="没能加载推荐" action={{ label: '重试', onClick: retry }} />
  }
  if (!sections) return <LoadingCards covers titled />
  // An empty list means that the answer came but nothing in it can be shown; undefined, above,
  // means that it is still awaited.
  if (sections.length === 0) {
    return <StateNotice kind="empty" title="现在没有推荐" advice="在上面搜索，或者看看“我的智能体”。" />
  }
  // Top sections are drawn without their titles and with three items at most; further items of
  // theirs don't appear here.
  const top = sections.filter(({ category }) => category === 'top')
  const others = sections.filter(({ category }) => category !== 'top')
  return (
    <>
      {top.map(({ botDetails = [] }, index) => (
        <div key={index} className={css.covers}>
          {botDetails.slice(0, 3).map((item) => (
            <Card key={keyOf(item)} className={css.cover} onPress={() => handleOperate(item)}>
              {item.botCover && <Picture src={item.botCover} />}
              <span className={css.plate}>
                <Avatar src={item.bot?.avatar} name="" kind="agent" size={36} />
                <span title={item.bot?.botDesc}>
                  <strong className={css.line}>{item.bot?.botName}</strong>
                  <span className={css.line}>{item.bot?.botDesc}</span>
                </span>
              </span>
            </Card>
          ))}
        </div>
      ))}
      <div className={css.list}>
        {others.map(({ title, refKey, botDetails = [] }, index) => {
          // Keys are compared as text because the store holds numbers while `refKey` may be a
          // string: 12 and '12' match.
          const category = categories.find(({ key }) => String(key) === String(refKey))
          const grid = (
            <div className={css.grid}>
              {botDetails.map((item) => (
                <MarketCard key={keyOf(item)} item={item} list="featured" onPress={() => handleOperate(item)} />
              ))}
            </div>
          )
          // A section without a title has no heading to carry the button, so its grid stands
          // alone.
          if (!title) return <div key={index}>{grid}</div>
          // Undefined when the store has no such category, and the section then gets no button.
          // The label adds the section's title, as the visible text is the same on each button.
          const action = category && (
            <button
              type="button"
              aria-label={`${titleOf(title)}：${texts.all}`}
              onClick={() => changeBotType(category.key)}
            >
              {texts.all}
            </button>
          )
          return (
            <Section key={index} title={titleOf(title)} action={action}>
              {grid}
            </Section>
          )
        })}
      </div>
    </>
  )
}
