import { Modal } from 'antd'
import { useState } from 'react'
import { useStore } from 'zustand'
import { isMac } from '../../shell/platform'
import { popups } from '../../shell/popups'
import { Icon } from '../../shell/ui/marks/Icon'
import { RemoveButton } from '../../shell/ui/things/RemoveButton'
import { ProgressBar } from '../../shell/ui/marks/ProgressBar'
import { chooseFiles, type FileUploadManager, type FileUploadTask } from '../../uploads'
import css from './feedback.module.css'

const MOST = 4
const MEGABYTE = 1024 * 1024

function refusalOf({ type, size }: File): string | undefined {
  if (type.startsWith('image/')) return size > 20 * MEGABYTE ? '图片大小不得超过20M' : undefined
  if (type.startsWith('video/')) return size > 100 * MEGABYTE ? '视频大小不得超过100M' : undefined
  return '只能上传图片和视频'
}

interface FeedbackFilesProps {
  manager: FileUploadManager
  disabled: boolean
}

/** Pictures and films that go with the feedback. */
export function FeedbackFiles({ manager, disabled }: FeedbackFilesProps) {
  const tasks = useStore(manager.tasks)
  const [opened, open] = useState<FileUploadTask>()

  const add = async (): Promise<void> => {
    const files = await chooseFiles({ accept: 'image/*,video/*', multiple: true })
    const refusals = new Set(files.flatMap((file) => refusalOf(file) ?? []))
    for (const refusal of refusals) void popups.message.error(refusal)
    const accepted = files.filter((file) => !refusalOf(file))
    const room = MOST - manager.tasks.getState().length
    if (accepted.length > room) void popups.message.info(`最多上传${MOST}个`)
    manager.uploadFiles(accepted.slice(0, room))
  }
  return (
    <section aria-label="上传图片或视频">
      <div className={css.title}>
        <strong>上传图片或视频</strong>
        <span>
          {tasks.length}/{MOST}
        </span>
      </div>
      <div className={css.files}>
        {tasks.map((task) => (
          <Tile key={task.id} task={task} disabled={disabled} onOpen={open} onRemove={(id) => manager.removeFile(id)} />
        ))}
        {tasks.length < MOST && (
          <button
            type="button"
            className={css.add}
            aria-label="添加图片或视频"
            disabled={disabled}
            onClick={() => void add()}
          >
            <Icon name="plus" />
          </button>
        )}
      </div>
      <p className={css.hint}>最多上传4个，图片不超过20M，视频不超过100M</p>
      <Modal
        open={opened !== undefined}
        title={opened?.file.name}
        width={isMac() ? 520 : 480}
        mask={false}
        centered
        footer={null}
        destroyOnHidden
        closable={{ 'aria-label': '关闭' }}
        onCancel={() => open(undefined)}
      >
        {opened && <Preview task={opened} />}
      </Modal>
    </section>
  )
}

const isFilm = ({ type }: File): boolean => type.startsWith('video/')

function Preview({ task: { file, preview } }: { task: FileUploadTask }) {
  if (!isFilm(file)) return <img className={css.preview} src={preview} alt={file.name} />
  return (
    <video className={css.preview} src={preview} controls>
      视频不支持播放
    </video>
  )
}

interface TileProps {
  task: FileUploadTask
  disabled: boolean
  onOpen: (task: FileUploadTask) => void
  onRemove: (id: string) => void
}

function Tile({ task, disabled, onOpen, onRemove }: TileProps) {
  const { id, file, preview, status, progress } = task
  return (
    <div className={css.tile} data-status={status}>
      <button
        type="button"
        className={css.face}
        aria-label={`预览 ${file.name}`}
        title={file.name}
        onClick={() => onOpen(task)}
      >
        {/* a film shows its first second */}
        {isFilm(file) ? <video src={`${preview}#t=1`} muted preload="metadata" /> : <img src={preview} alt="" />}
      </button>
      {status === 'uploading' && <ProgressBar className={css.progress} progress={progress / 100} />}
      {status === 'failed' && <small role="status">上传失败</small>}
      <RemoveButton label={`删除 ${file.name}`} disabled={disabled} onClick={() => onRemove(id)} />
    </div>
  )
}
