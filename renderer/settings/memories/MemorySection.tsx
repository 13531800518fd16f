/*
 * Folds its body with `hidden` and doesn't unmount it, so whatever the children hold in state,
 * such as a half-written edit, survives folding.
 */
import { useState, type ReactNode } from 'react'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { Section } from '../../shell/ui/page/Section'

/** The memories of one kind of task, which can be folded away. */
export function MemorySection({ title, children }: { title: string; children: ReactNode }) {
  // Starts unfolded, and the state lives in this component, so a remount unfolds the section
  // again.
  const [isFolded, setFolded] = useState(false)
  return (
    <Section
      title={title}
      action={
        <IconButton
          icon={isFolded ? 'unfold' : 'fold'}
          label={isFolded ? '展开' : '收起'}
          expanded={!isFolded}
          onClick={() => setFolded(!isFolded)}
        />
      }
    >
      <div hidden={isFolded}>{children}</div>
    </Section>
  )
}
