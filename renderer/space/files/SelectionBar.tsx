/*
 * Draws a toolbar for the given files, with their number, the actions that suit them and a button
 * to drop the choice. Asking and deleting are offered throughout; the others pass through canDo,
 * which looks at the extension of every file and at how many there are. Translation and table
 * analysis therefore appear for a single file only, writing and images for several too. The choice
 * itself belongs to the parent, which hears of its end through onEnd.
 */
import { Button } from 'antd'
import type { UploadFileRecord } from '../../../shared/files'
import { refuseToLeave, useJumpToBot } from '../../conversationList'
import { IconButton } from '../../shell/ui/IconButton'
import css from '../space.module.css'
import { askAboutFiles } from './askAboutFiles'
import { canDo } from './fileList'

/** The agent for tables. */
const TABLE_AGENT = '2121878'

/** Slides aren't among them: the composer makes none. */
const CAPABILITIES = [
  { action: 'write', label: '写作', capability: 'general_write' },
  { action: 'trans', label: '翻译', capability: 'text_translation' },
  { action: 'img', label: '生成图像', capability: 'image_generation' },
] as const

interface SelectionBarProps {
  files: readonly UploadFileRecord[]
  onRemove: () => void
  onEnd: () => void
}

/** What can be done with all ticked files. */
export function SelectionBar({ files, onRemove, onEnd }: SelectionBarProps) {
  const { jumpToBot } = useJumpToBot()
  const ask = (capability?: string): void => {
    if (askAboutFiles(files, capability)) onEnd()
  }
  // When leaving is refused, nothing is opened and the files stay chosen. Otherwise the choice
  // ends at once, without waiting for the jump.
  const analyse = (): void => {
    if (refuseToLeave()) return
    void jumpToBot(files, TABLE_AGENT)
    onEnd()
  }
  return (
    <div role="toolbar" aria-label="所选文件" className={css.selection}>
      <span role="status">已选 {files.length} 个</span>
      <Button size="small" onClick={() => ask()}>
        提问
      </Button>
      {CAPABILITIES.filter(({ action }) => canDo(action, files)).map(({ label, capability }) => (
        <Button key={capability} size="small" onClick={() => ask(capability)}>
          {label}
        </Button>
      ))}
      {canDo('excel', files) && (
        <Button size="small" onClick={analyse}>
          分析表格
        </Button>
      )}
      <Button size="small" danger onClick={onRemove}>
        删除
      </Button>
      <IconButton icon="close" label="取消选择" onClick={onEnd} />
    </div>
  )
}
