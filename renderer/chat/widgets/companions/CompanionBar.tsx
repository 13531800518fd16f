/*
 * Draws the bar above a conversation with an agent or a character, and nothing above others. The
 * middle holds one of three things: a notice with a retry button when the companion couldn't be
 * loaded, the character's card, or the agent's picture. The notice comes first, and a character
 * goes before an agent if both modes are on.
 */
import { Button } from 'antd'
import { useAtomValue } from 'jotai'
import { isBotMode, mayLeave, useAiCharacterStore, useBotStore } from '../../../conversationList'
import { tell } from '../../../shell/host'
import { Avatar } from '../../../shell/ui/things/Avatar'
import { Icon } from '../../../shell/ui/marks/Icon'
import { missingCompanionAtom } from '../../companion'
import { AiCharacterCard } from './AiCharacterCard'
import css from './companions.module.css'

async function goBack(): Promise<void> {
  // The host is told after mayLeave has agreed; a refusal leaves the user where they are.
  if (await mayLeave()) tell('agent-chat:go-back')
}

/** Above a conversation with an agent or a character: who it is, and the way back to where it was opened. */
export function CompanionBar() {
  const isWithAgent = useAtomValue(isBotMode)
  const isWithCharacter = useAiCharacterStore(({ isAiMode }) => isAiMode)
  const agent = useBotStore(({ botDetailInfo }) => botDetailInfo)
  const missing = useAtomValue(missingCompanionAtom)
  // Stands below the hooks, since React needs the same hooks in each render.
  if (!isWithAgent && !isWithCharacter) return null
  return (
    <header className={css.bar}>
      <button type="button" className={css.back} onClick={() => void goBack()}>
        <Icon name="back" size={16} />
        返回
      </button>
      {missing ? (
        <span role="alert" className={css.who}>
          没能加载{isWithCharacter ? '角色' : '智能体'}的信息
          <Button size="small" onClick={missing.retry}>
            重试
          </Button>
        </span>
      ) : isWithCharacter ? (
        <AiCharacterCard />
      ) : (
        <span className={css.who}>
          {/* the title bar has the name */}
          <Avatar src={agent?.avatar} name={agent?.bot_name ?? ''} kind="agent" size={24} />
        </span>
      )}
    </header>
  )
}
