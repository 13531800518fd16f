/*
 * Draws a bar with a button for each thing the given files can be used for. Asking and deleting
 * are offered throughout, while canDo decides the rest by extension and number: with two files
 * only writing and images can remain, as the other actions take a single file. Asking and table
 * analysis both end in true or false, and onEnd lets the files go only on true.
 */
import { Button } from 'antd'
import type { UploadFileRecord } from '../../../shared/files'
import { SelectionBar } from '../../shell/ui/rows/SelectionBar'
import { analyseTables } from './analyseTables'
import { askAboutFiles } from './askAboutFiles'
import { canDo } from './fileList'

const CAPABILITIES = [
  { action: 'write', label: '写作', capability: 'general_write' },
  { action: 'trans', label: '翻译', capability: 'text_translation' },
  { action: 'ppt', label: '生成PPT', capability: 'ppt_generation' },
  { action: 'img', label: '生成图像', capability: 'image_generation' },
] as const

interface ChosenFilesBarProps {
  files: readonly UploadFileRecord[]
  onRemove: () => void
  onEnd: () => void
}

/** What can be done with all ticked files. */
export function ChosenFilesBar({ files, onRemove, onEnd }: ChosenFilesBarProps) {
  // Without a capability this is the plain question. After a refusal the files stay chosen, so the
  // user can change the choice and try again.
  const ask = async (capability?: string): Promise<void> => {
    if (await askAboutFiles(files, capability)) onEnd()
  }
  const analyse = async (): Promise<void> => {
    if (await analyseTables(files)) onEnd()
  }
  return (
    <SelectionBar label="所选文件" count={files.length} onEnd={onEnd}>
      <Button size="small" onClick={() => void ask()}>
        提问
      </Button>
      {CAPABILITIES.filter(({ action }) => canDo(action, files)).map(({ label, capability }) => (
        <Button key={capability} size="small" onClick={() => void ask(capability)}>
          {label}
        </Button>
      ))}
      {canDo('excel', files) && (
        <Button size="small" onClick={() => void analyse()}>
          分析表格
        </Button>
      )}
      <Button size="small" danger onClick={onRemove}>
        删除
      </Button>
    </SelectionBar>
  )
}
