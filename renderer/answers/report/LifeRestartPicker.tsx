/*
 * Lets the user pick two skills and a character and sends them as an ordinary question. Picks live
 * in local state until the question has been accepted; then they move to the shared atom, which
 * locks the picker. A choice in the stored answer goes before both. The buttons show whichever of
 * the three applies.
 */
import { Button } from 'antd'
import { useAtom } from 'jotai'
import { useContext, useState } from 'react'
import { stayHere } from '../../conversationList'
import { MBTI_GROUPS, MBTI_SKILLS } from './lives'
import type { LifeChoice } from './readReport'
import { AskForLife, lifeChoiceAtom } from './state'
import { TypePicture } from './TypePicture'
import css from './LifeRestartPicker.module.css'

/**
 * The legend below has its own 2, which must change along with this one.
 */
const MOST_SKILLS = 2

interface LifeRestartPickerProps {
  /** What the stored answer holds; empty until the user has chosen. */
  chosen: LifeChoice
  /** Nothing was asked since, and nothing is being answered. */
  canAsk: boolean
}

/** Two skills and a character begin a new life, which a report tells. It can be chosen once. */
export function LifeRestartPicker({ chosen, canAsk }: LifeRestartPickerProps) {
  const ask = useContext(AskForLife)
  const [asked, setAsked] = useAtom(lifeChoiceAtom)
  const [picked, setPicked] = useState<LifeChoice>({ skills: [], mbti: '' })
  // `mbti` alone tells whether the stored answer holds a choice. Otherwise the atom counts, which
  // is null as long as nothing was asked.
  const made = chosen.mbti ? chosen : asked
  // Without an `ask` in the context the picker can be looked at but not used.
  const isEditable = made === null && canAsk && ask !== null
  const { skills, mbti } = made ?? picked
  const isWhole = skills.length === MOST_SKILLS && mbti !== ''

  // A second click takes a skill away, and a third skill is ignored. With 财富 and 智力 picked, 运气
  // changes nothing; after another click on 财富 only 智力 is left, and 运气 can be added.
  const toggleSkill = (name: string): void => {
    if (skills.includes(name)) setPicked({ mbti, skills: skills.filter((skill) => skill !== name) })
    else if (skills.length < MOST_SKILLS) setPicked({ mbti, skills: [...skills, name] })
  }
  const start = async (): Promise<void> => {
    const text = `我选择的技能是${skills.join('、')}，性格是${mbti}。接下来请为我重启人生吧👉。`
    // Taken before the wait, so that it can tell afterwards whether the user has gone elsewhere
    // meanwhile. In that case the choice isn't put into the shared atom.
    const isStillHere = stayHere()
    // The callback lets the asker take the choice back: null in the atom opens the picker again.
    // `picked` is the value from the drawing in which the button was pressed, so the atom gets
    // what the text named, even if the picks changed during the wait.
    if ((await ask?.(text, () => setAsked(null))) && isStillHere()) setAsked(picked)
  }
  return (
    <div className={css.picker}>
      <fieldset>
        <legend>请选择您想拥有的两项技能点（已选 {skills.length}/2）</legend>
        <div className={css.skills}>
          {MBTI_SKILLS.map(({ name, emoji }) => (
            <button
              key={name}
              type="button"
              aria-pressed={skills.includes(name)}
              disabled={!isEditable}
              onClick={() => toggleSkill(name)}
            >
              <span aria-hidden>{emoji}</span> {name}
            </button>
          ))}
        </div>
      </fieldset>
      <fieldset>
        <legend>
          请选择您偏好的 <strong>MBTI</strong>
        </legend>
        {MBTI_GROUPS.map((group) => (
          <div key={group.name} className={css.group} role="group" aria-label={group.name}>
            <p>
              <i style={{ background: group.color }} />
              {group.name}
            </p>
            <div className={css.types}>
              {group.types.map(({ code, name, description }) => (
                <button
                  key={code}
                  type="button"
                  aria-pressed={mbti === code}
                  disabled={!isEditable}
                  onClick={() => setPicked({ skills, mbti: code })}
                >
                  <TypePicture code={code} color={group.color} />
                  <span>
                    {code}&nbsp;&nbsp;{name}
                    <small>{description}</small>
                  </span>
                </button>
              ))}
            </div>
          </div>
        ))}
      </fieldset>
      {isEditable && (
        <Button type="primary" disabled={!isWhole} onClick={() => void start()}>
          开启人生
        </Button>
      )}
    </div>
  )
}
