/*
 * Shows a banner in the activities category alone, which opens a page of the service. Closing it
 * leaves a mark in the bot store, and that mark hides it from then on.
 */
import type { Id } from '../../shared/service/endpoint'
import { useBotStore } from '../conversationList'
import { configuration } from '../shell/configuration'
import { openLink } from '../shell/openLink'
import { IconButton } from '../shell/ui/marks/IconButton'
import { Spark } from '../shell/ui/marks/Spark'
import { ACTIVITIES } from './agentsApi'
import css from './agents.module.css'

/** Leads to the page of the running activity, until the user closes it for good. */
export function BotBanners({ botType }: { botType: Id }) {
  // Closing copies the map and sets `splan` to 1, so the marks of other banners survive.
  const { bannerStatusMap, setBannerStatusMap } = useBotStore()
  // The type may be a text or a number, hence the conversion before comparing.
  if (Number(botType) !== ACTIVITIES || bannerStatusMap.splan) return null
  return (
    <div className={css.banner}>
      <button type="button" onClick={() => openLink(`${configuration.serviceOrigin}/splan`)}>
        <Spark />
        <strong>智能体创作活动</strong>
        <span>看看大家在做什么，也带上您的作品</span>
      </button>
      <IconButton icon="close" label="不再显示" onClick={() => setBannerStatusMap({ ...bannerStatusMap, splan: 1 })} />
    </div>
  )
}
