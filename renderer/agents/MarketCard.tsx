/*
 * Draws one market item as a card that can be pressed, with picture, name, two tags, description,
 * heat and badges. Texts are taken from the `bot` record first and from `personality` when that
 * has none, so agents and characters share the card. `list` decides which badges and whether a
 * creator may show; what a press does is left to the caller.
 */
import { useState } from 'react'
import type { BotMarketItem } from '../../shared/service/agents'
import { Avatar } from '../shell/ui/things/Avatar'
import { Card } from '../shell/ui/page/Card'
import { Icon } from '../shell/ui/marks/Icon'
import type { AgentQuery } from './agentPages'
import css from './agents.module.css'
import { agentTexts as texts } from './texts'

interface MarketCardProps {
  item: BotMarketItem
  /** Where it stands: not every list tells who made it. */
  list: AgentQuery['kind'] | 'featured'
  onPress: () => void
}

/**
 * Seven days in milliseconds, 604,800,000.
 */
const NEW_MS = 7 * 24 * 60 * 60_000
const PARTNERS = ['Hidream图片智能体', 'Hidream视频智能体', '千象视频创作大师', '千象绘画神器']
const AUDITS = new Map([
  [-9, texts.notAudit],
  [1, texts.auditing],
  [4, texts.auditing],
  [2, texts.audited],
])

/** An agent or a character among others. */
export function MarketCard({ item, list, onPress }: MarketCardProps) {
  const { bot, personality } = item
  // `Date.now` is handed over as the initialiser, so the clock is read once per mounted card and
  // later renders judge its age by the same moment.
  const [now] = useState(Date.now)
  const name = bot?.botName || personality?.agentName || ''
  const about = bot?.botDesc || personality?.description || ''
  const tags = bot?.tags?.length ? bot.tags : (item.tags ?? [])
  const creator = list === 'featured' ? bot?.creator || item.creator : item.creator
  // Only the user's own list shows a status. A missing `botStatus` becomes NaN, which the map
  // doesn't hold, so no badge is drawn; 1 and 4 share one text.
  const audit = list === 'own' && AUDITS.get(Number(bot?.botStatus))
  // Without a `createTime` the parsed date is NaN and the comparison is false, so such an item, a
  // character for instance, is not marked as new.
  const isNew = list !== 'featured' && now - Date.parse(bot?.createTime ?? '') < NEW_MS
  return (
    <Card className={css.agent} onPress={onPress}>
      <Avatar
        src={bot?.avatar || personality?.imageUrl}
        name=""
        kind={personality?.personalityId ? 'person' : 'agent'}
      />
      <span className={css.name}>
        <strong title={name}>
          <span className={css.line}>{name}</span>
          {isNew && <span className={css.tag}>新</span>}
        </strong>
        <span className={css.line}>{tags.slice(0, 2).join(' · ')}</span>
      </span>
      <span className={css.about} title={about}>
        {about}
      </span>
      <span className={css.foot}>
        <span aria-label={`热度 ${bot?.hotNum || personality?.hotNum || 0}`}>
          <Icon name="flame" size={16} />
          {bot?.hotNum || personality?.hotNum || '0'}
        </span>
        {creator && ['featured', 'category', 'search', 'own'].includes(list) && (
          <span className={css.line}>@{creator}</span>
        )}
        {PARTNERS.includes(name) && <span className={css.tag}>合作方</span>}
        {audit && <span className={css.tag}>{audit}</span>}
      </span>
    </Card>
  )
}
