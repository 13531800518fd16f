/*
 * Puts the memory switches above two tabs, the general memories and those of scenes. The switches
 * come from useMemorySwitches and work independently of the tabs. Tabs are hidden rather than
 * unmounted, so each panel keeps its state once it has been mounted.
 */
import { Segmented, Switch } from 'antd'
import { useState } from 'react'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { GeneralMemory } from './GeneralMemory'
import css from './memories.module.css'
import { TaskMemory } from './TaskMemory'
import { useMemorySwitches } from './useMemorySwitches'

const GENERAL = 0
const SCENES = 1

/** What the assistant remembers about the user. */
export function Individuation() {
  // changing names the switch whose change is under way; it only marks that switch as busy and
  // doesn't disable it.
  const { switches, change, changing } = useMemorySwitches()
  const [active, setActive] = useState(GENERAL)
  // Goes to true on the first visit to the scenes and never back. TaskMemory is therefore not
  // mounted for users who don't look at it, and stays mounted for those who did.
  const [hasSeenScenes, setSeenScenes] = useState(false)
  const choose = (tab: number): void => {
    setActive(tab)
    if (tab === SCENES) setSeenScenes(true)
  }

  return (
    <>
      <RowGroup>
        {switches.map(({ name, label, tip, isOn }) => (
          <Row
            key={name}
            title={label}
            note={tip}
            end={
              <Switch
                aria-label={label}
                aria-busy={changing === name}
                checked={isOn}
                onChange={(on) => void change(name, on)}
              />
            }
          />
        ))}
      </RowGroup>
      <IndividuationTabs active={active} setActive={choose} />
      {/* what is being written survives a look at the other tab */}
      <div hidden={active !== GENERAL}>
        <GeneralMemory />
      </div>
      {hasSeenScenes && (
        <div hidden={active !== SCENES}>
          <TaskMemory />
        </div>
      )}
    </>
  )
}

const IndividuationTabs = ({ active, setActive }: { active: number; setActive: (tab: number) => void }) => (
  <Segmented
    className={css.tabs}
    aria-label="记忆类型"
    value={active}
    options={[
      { value: GENERAL, label: '通用记忆' },
      { value: SCENES, label: '场景记忆' },
    ]}
    onChange={setActive}
  />
)
