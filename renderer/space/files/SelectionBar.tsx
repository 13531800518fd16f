import { Button } from 'antd'
import type { UploadFileRecord } from '../../../shared/files'
import { refuseToLeave, useJumpToBot } from '../../conversationList'
import { IconButton } from '../../shell/ui/IconButton'
import css from '../space.module.css'
import { askAboutFiles } from './askAboutFiles'
import { canDo } from './spaceFiles'

/** The agent for tables. */
const TABLE_AGENT = '2121878'

interface SelectionBarProps {
  files: readonly UploadFileRecord[]
  onRemove: () => void
  onEnd: () => void
}

/** What can be done with all ticked files. */
export function SelectionBar({ files, onRemove, onEnd }: SelectionBarProps) {
  const { jumpToBot } = useJumpToBot()
  const analyse = (): void => {
    if (!refuseToLeave()) void jumpToBot(files, TABLE_AGENT)
  }
  return (
    <div role="toolbar" aria-label="所选文件" className={css.selection}>
      <span role="status">已选 {files.length} 个</span>
      <Button size="small" onClick={() => askAboutFiles(files)}>
        提问
      </Button>
      {canDo('trans', files) && (
        <Button size="small" onClick={() => askAboutFiles(files, 'text_translation')}>
          翻译
        </Button>
      )}
      {canDo('img', files) && (
        <Button size="small" onClick={() => askAboutFiles(files, 'image_generation')}>
          生成图像
        </Button>
      )}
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
