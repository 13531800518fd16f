import { useAtomValue } from 'jotai'
import type { ReactNode } from 'react'
import { Welcome } from '../../../answers'
import { isBotMode, useAiCharacterStore, useBotStore } from '../../../conversationList'

/** Where nothing was asked yet, an agent tells what it is for; a character will speak first. */
export function CompanionWelcome({ usual }: { usual: ReactNode }) {
  const isWithAgent = useAtomValue(isBotMode)
  const isWithCharacter = useAiCharacterStore(({ isAiMode }) => isAiMode)
  const agent = useBotStore(({ botDetailInfo }) => botDetailInfo)
  const character = useAiCharacterStore(({ personalityDetail }) => personalityDetail)
  if (isWithCharacter) return <Welcome title={character.agent_name ?? ''} note={character.description ?? ''} />
  return isWithAgent ? <Welcome title={agent?.bot_name ?? ''} note={agent?.description ?? ''} /> : usual
}
