/*
 * Draws an upload queue as tiles, with a button that adds files and a dialog that previews one of
 * them. The queue belongs to the caller: adding, removing and retrying go to it, and its store
 * brings the new list back through a render. The exported rules give the picker its accepted
 * types, and the owner of the queue builds it with the same rules.
 */
import { Modal } from 'antd'
import { useState } from 'react'
import { useStore } from 'zustand'
import { isMac } from '../../shell/platform'
import { Icon } from '../../shell/ui/marks/Icon'
import { PictureTile } from '../../shell/ui/things/PictureTile'
import { useSource } from '../../shell/ui/things/useSource'
import { acceptOf, chooseFiles, type FileRules, tileStateOf, type UploadQueue } from '../../uploads'
import css from './feedback.module.css'

/**
 * Sets the rule's count, its message, the counter and when the add button goes. The hint under the
 * tiles spells out its limits as plain text and has to be changed along with these.
 */
const MOST = 4
export const feedbackRules: FileRules = {
  kinds: [
    { accept: ['image/'], size: 20, tooLarge: '图片大小不得超过20M' },
    { accept: ['video/'], size: 100, tooLarge: '视频大小不得超过100M' },
  ],
  wrongKind: '只能上传图片和视频',
  count: MOST,
  fillsUp: true,
  tooMany: `最多上传${MOST}个`,
}

interface FeedbackFilesProps {
  queue: UploadQueue
  disabled: boolean
}

/** Pictures and films that go with the feedback. */
export function FeedbackFiles({ queue, disabled }: FeedbackFilesProps) {
  // An item without a file gets no tile, yet it counts towards the limit.
  const items = useStore(queue.files)
  // The file in the preview dialog; undefined means closed.
  const [opened, open] = useState<File>()

  const add = async (): Promise<void> => {
    // The picker gets types alone, so size and count are left to the queue.
    queue.add(await chooseFiles({ accept: acceptOf(feedbackRules), multiple: true }))
  }
  return (
    <section aria-label="上传图片或视频">
      <div className={css.title}>
        <strong>上传图片或视频</strong>
        <span>
          {items.length}/{MOST}
        </span>
      </div>
      <div className={css.files}>
        {items.map(
          (item) =>
            item.file && (
              <PictureTile
                key={item.id}
                name={item.name}
                source={item.file}
                isFilm={isFilm(item.file)}
                state={tileStateOf(item)}
                disabled={disabled}
                onOpen={() => open(item.file)}
                onRemove={() => queue.remove(item.id)}
                onRetry={() => queue.retry(item.id)}
              />
            ),
        )}
        {items.length < MOST && (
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
        title={opened?.name}
        width={isMac() ? 520 : 480}
        mask={false}
        centered
        footer={null}
        destroyOnHidden
        closable={{ 'aria-label': '关闭' }}
        onCancel={() => open(undefined)}
      >
        {opened && <Preview file={opened} />}
      </Modal>
    </section>
  )
}

/**
 * Goes by MIME type: `video/mp4` is a film, while a file with an empty type is treated as a
 * picture.
 */
const isFilm = ({ type }: File): boolean => type.startsWith('video/')

function Preview({ file }: { file: File }) {
  // One ref serves both elements; neither sets a `src` here.
  const shown = useSource(file)
  if (!isFilm(file)) return <img ref={shown} className={css.preview} alt={file.name} />
  return (
    <video ref={shown} className={css.preview} controls>
      视频不支持播放
    </video>
  )
}
