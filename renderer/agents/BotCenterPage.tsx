import { useDialogList } from '../conversationList'
import { BotWelcomePage } from './BotWelcomePage'

/** The market of agents and characters, in a tab of its own. */
export function BotCenterPage() {
  const { getBotList, getPersonalityList } = useDialogList()
  return <BotWelcomePage getBotList={getBotList} getPersonalityList={getPersonalityList} />
}
