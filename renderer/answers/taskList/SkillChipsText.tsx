/*
 * Splits a question into its chosen skills and the remaining words, then draws the skills as
 * labelled chips ahead of the text. A missing display name falls back to the plain name, which
 * also serves as the key.
 */
import { splitTextAndSkills, type SkillSelection } from '../../conversation'
import { SelectionIcon } from './SelectionIcon'
import css from './taskList.module.css'

interface SkillChipsTextProps {
  /** May hold links to skills. */
  content: string
  skills?: readonly SkillSelection[]
}

/** A question with the skills and connectors that were chosen for it. */
export function SkillChipsText({ content, skills }: SkillChipsTextProps) {
  // The text drawn below is what this split leaves, not `content` itself.
  const parts = splitTextAndSkills(content, skills)
  return (
    <>
      {parts.skills.map(({ name, displayname, type, icon }) => (
        <span
          key={name}
          className={css.skill}
          data-work-skill-key={name}
          data-selection-type={type === 'skill' || type === 'mcp' ? type : 'generic'}
          role="img"
          aria-label={`${type === 'mcp' ? '连接器' : '技能'}：${displayname || name}`}
        >
          <SelectionIcon icon={icon} type={type} />
          {displayname || name}
        </span>
      ))}
      {parts.text}
    </>
  )
}
