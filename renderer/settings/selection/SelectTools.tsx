import type { Ref } from 'react'
import type { SelectionSkillRecord } from '../../../shared/service/selectionSkills'
import { Icon } from '../../shell/ui/marks/Icon'
import { ProductLogo } from '../../shell/ui/marks/ProductLogo'
import css from './selection.module.css'
import { SkillIcon } from './SkillIcon'
import { defaultArray, UNFOLDED } from './skillRules'

/** The toolbar as it will look. */
export const SelectTools = ({ ref, items }: { ref: Ref<HTMLDivElement>; items: readonly SelectionSkillRecord[] }) => (
  <div ref={ref} className={css.toolbar} role="img" aria-label="划词工具栏预览">
    <ProductLogo width={20} height={20} />
    {(items.length > 0 ? items : defaultArray).slice(0, UNFOLDED).map(({ id, name, icon }) => (
      <span key={id} title={name}>
        <SkillIcon name={icon} size={16} />
        <span>{name}</span>
      </span>
    ))}
    <i />
    <Icon name="unfold" size={16} />
    <Icon name="close" size={16} />
  </div>
)
