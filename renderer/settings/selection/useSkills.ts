import { useState } from 'react'
import type { SelectionSkillRecord } from '../../../shared/service/selectionSkills'
import { isSignedIn } from '../../shell/state/signedIn'
import { useReloaded } from '../useReloaded'
import { getUserSelect, sortUserSelect } from './selectionApi'
import { defaultArray } from './skillRules'

const readSkills = async () => ((await isSignedIn()) ? getUserSelect() : defaultArray)

/** The user's skills for selected texts, in the toolbar's order. */
export function useSkills() {
  const { data, isFailed, reload, retry } = useReloaded(readSkills)
  /** The user's new order of `of`; the next load brings it from the service. */
  const [moved, setMoved] = useState<{ of?: SelectionSkillRecord[]; skills?: SelectionSkillRecord[] }>({})
  const skills = moved.skills && moved.of === data ? moved.skills : data

  const sort = (sorted: SelectionSkillRecord[]): void => {
    setMoved({ of: data, skills: sorted })
    // the order on the screen stays what the user made it
    sortUserSelect(sorted.map(({ id }) => id)).catch((error: unknown) => console.warn('The order was not kept', error))
  }
  return { skills, isFailed, reload, retry, sort }
}
