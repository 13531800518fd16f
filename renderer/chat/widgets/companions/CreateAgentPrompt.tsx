/*
 * Offers the making of an agent in a small panel beside an element. The hook gives its caller two
 * things: offer, to be called with the element, and the panel itself, which the caller must
 * render. localStorage remembers for which agents the offer was made.
 */
import { Button } from 'antd'
import { useAtomValue } from 'jotai'
import { useState } from 'react'
import { jumpMiravelBotCenter } from '../../../agents'
import { currentBotId } from '../../../conversationList'
import { AnchoredPanel } from '../../../shell/ui/floating/AnchoredPanel'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import css from './companions.module.css'

const OFFERED = '-1'

/** Who dislikes an agent's answer is offered once to make an agent. */
export function useCreateAgentPrompt() {
  const botId = useAtomValue(currentBotId)
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const offer = (at: HTMLElement): void => {
    // One key for each agent: bot 77 gives 77is_cai. Another agent may therefore bring the offer
    // again.
    const key = `${botId}is_cai`
    if (!botId || localStorage.getItem(key) === OFFERED) return
    // Written before the panel opens, so closing it without creating anything counts too.
    localStorage.setItem(key, OFFERED)
    setAnchor(at)
  }
  const element = anchor && <CreateAgentPrompt anchor={anchor} onClose={() => setAnchor(null)} />
  return { offer, element }
}

function CreateAgentPrompt({ anchor, onClose }: { anchor: HTMLElement; onClose: () => void }) {
  const handleCreate = (): void => {
    jumpMiravelBotCenter({ operation: 'create' })
    onClose()
  }
  return (
    <AnchoredPanel label="创建智能体" anchor={anchor} onClose={onClose}>
      <div className={css.offer}>
        <p>是否创建专属智能体满足您更丰富的需求</p>
        <IconButton icon="close" label="关闭" onClick={onClose} />
      </div>
      <Button onClick={handleCreate}>去创建</Button>
    </AnchoredPanel>
  )
}
