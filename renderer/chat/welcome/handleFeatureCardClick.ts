/*
 * Decides by the kind of a card what a click does: start research, open the slides' site or open a
 * partner's site. A card without a usable link does nothing. Research goes out through
 * handleSendBtnClick like a question, with a way to put the prompt back into the draft.
 */
import { gatherQuestion, openDraft } from '../../conversation'
import { judgeAnswering } from '../../conversationList'
import { config } from '../../shell/environment'
import { eventBus } from '../../shell/eventBus'
import { openLink } from '../../shell/openLink'
import { openPartnerSite } from '../../shell/partnerSites'
import type { ChatPage } from '../ChatPage'
import { handleSendBtnClick } from '../handleSendBtnClick'
import { type FeatureCard, type FeatureFunction, hasLink } from './featureCardList'

const RESEARCH = 'ai_search'

export function handleFeatureCardClick(
  page: ChatPage,
  card: FeatureCard,
  chosen?: FeatureFunction,
  index?: number,
): void {
  const { buttonsName, link } = card
  if (buttonsName === 'ai_search_deep') {
    if (chosen?.prompt) void research(page, chosen.prompt)
    else eventBus.emit('handleOperationClick', { buttonsName: RESEARCH })
  } else if (buttonsName === 'ppt_generation') {
    openLink(fromHere(chosen && hasLink(chosen.link) ? chosen.link : config.PALLORA))
  } else if (hasLink(chosen?.link || link)) {
    // The third function sends active "2". The test is for undefined because 0, the first
    // function, must be sent too; a click on the card itself leaves it out.
    const query = { client: 'true', ...(index !== undefined && { active: String(index) }) }
    void openPartnerSite(chosen?.link || link, query)
  }
}

/** Answered by a report where the user may have one. */
async function research(page: ChatPage, prompt: string): Promise<void> {
  if (judgeAnswering()) return
  const giveBack = (): void => {
    // A draft that has content in the meantime is left as it is.
    if (!openDraft().isBlank) return
    openDraft().choose(RESEARCH)
    openDraft().setText(prompt)
  }
  // The capability comes after the spread, so it replaces the one gathered for RESEARCH.
  await handleSendBtnClick(page, { ...gatherQuestion(prompt, RESEARCH), capability: 'ai_search_deep', giveBack })
}

/** Tells the slides' site from where the user comes. */
function fromHere(address: string): string {
  // URL.parse gives null instead of throwing, and such an address is returned unchanged. Otherwise
  // "/home" ends as "/home?from=ondrel", and a "from" already there is replaced.
  const target = URL.parse(address)
  target?.searchParams.set('from', 'ondrel')
  return target?.href ?? address
}
