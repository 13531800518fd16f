/*
 * Draws the rewrite group of one chat message: a notice when the group as a whole has failed,
 * otherwise the introduction above a list with one card for each version. It keeps no state of its
 * own. Clicks go to the shared coordinator, which answers with a reason when nothing happens, and
 * that reason is shown as a warning.
 */
import { StateNotice } from '../../../shell/ui/page/StateNotice'
import { Missing } from '../messages/Missing'
import type { MessageProps } from '../messages/types'
import { tellRefusal } from '../tellRefusal'
import { useAIEditor } from '../useAIEditor'
import css from './rewrites.module.css'
import { RewriteVariantCard } from './RewriteVariantCard'

/** Three versions of a passage, to choose from. */
export function RewriteGroupMessage({ message: { id, content } }: MessageProps) {
  const { rewrites } = useAIEditor()
  const { rewriteGroup } = content
  if (!rewriteGroup) return <Missing>暂无重写选项</Missing>
  const { phase, instruction, models, selectedModelId, error } = rewriteGroup
  // A version that fails keeps its error on its own card, so this is for failures of the whole,
  // such as a refused introduction. Retry therefore gets no model id.
  if (phase === 'error')
    return (
      <StateNotice
        kind="failed"
        title="生成失败"
        advice={error}
        action={{ label: '重新生成', onClick: () => tellRefusal(rewrites.retry(id)) }}
      />
    )
  return (
    <>
      {instruction && <p className={css.instruction}>{instruction}</p>}
      <ul className={css.versions} aria-label="重写的版本">
        {models.map((task) => (
          <li key={task.id}>
            <RewriteVariantCard
              task={task}
              isSelected={task.id === selectedModelId}
              onSelect={() => tellRefusal(rewrites.selectModel(id, task.id))}
              onRetry={() => tellRefusal(rewrites.retry(id, task.id))}
            />
          </li>
        ))}
      </ul>
    </>
  )
}
