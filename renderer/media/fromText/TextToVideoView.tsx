/*
 * Shows an answer's text for editing, has FilmFromText make a film of it, and stores that film in
 * the chat. The text goes through make, which yields the film's block, then through store, which
 * posts the block, closes the dialog, fetches a thumbnail and reloads the page. A failure in
 * either half is told to the user and leaves the dialog open for another try.
 */
import { Button, Input } from 'antd'
import { useEffect, useRef, useState } from 'react'
import { useCaptcha } from '../../account'
import { answerText, type ChatAnswerRecord, getMultiVideoThumbnail } from '../../conversation'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { MediaBox } from '../MediaBox'
import { useFilmTarget } from '../mediaPage'
import { postFilm } from '../postFilm'
import { FilmFromText } from './FilmFromText'

interface TextToVideoViewProps {
  vmProps: { answerObj: ChatAnswerRecord }
  onClose: () => void
}

/** Turns a text into a film in which somebody says it. */
export function TextToVideoView({ vmProps, onClose }: TextToVideoViewProps) {
  const page = useFilmTarget()
  const [text, setText] = useState(() => answerText(vmProps.answerObj))
  const { solve } = useCaptcha()
  const maker = useRef<FilmFromText>(undefined)
  const [isMaking, setMaking] = useState(false)
  // The maker is read at unmount, not at mount, so the one closed is the latest, and its pending
  // request ends with the dialog.
  useEffect(() => () => maker.current?.close(), [])

  const make = async (): Promise<void> => {
    if (isMaking || !text.trim()) return
    setMaking(true)
    maker.current = new FilmFromText(solve)
    let film: string | undefined
    try {
      film = await maker.current.make(text)
    } catch (error) {
      console.warn('No film was made', error)
      void popups.message.info('生成失败，请重新生成试试~')
    }
    // Without a film there is nothing to store: making failed, which was told above, or the user
    // gave up, which needs no message. Since store catches its own errors, the line below is
    // reached either way.
    if (film) await store(film)
    setMaking(false)
  }

  const store = async (content: string): Promise<void> => {
    try {
      const sid = await postFilm(page, { ask: '以下是为您生成的视频', content, type: 'video' })
      if (sid === undefined) return
      void popups.message.success('生成成功！')
      // The dialog goes as soon as the film is posted. The steps after it use page and sid from
      // this closure, so they still run.
      onClose()
      // the service keeps it with the answer
      await getMultiVideoThumbnail(content, sid, page.chatId)
      await page.reload()
    } catch (error) {
      tellFailure(error, '生成失败！')
    }
  }

  return (
    <MediaBox
      title="确认视频文本"
      size="form"
      holdsWork={isMaking || text !== answerText(vmProps.answerObj)}
      onClose={onClose}
      footer={
        <Button type="primary" loading={isMaking} disabled={!text.trim()} onClick={() => void make()}>
          {isMaking ? '生成中...' : '开始生成'}
        </Button>
      }
    >
      <Input.TextArea
        autoFocus
        rows={7}
        aria-label="视频文本"
        value={text}
        readOnly={isMaking}
        onChange={({ target }) => setText(target.value)}
      />
    </MediaBox>
  )
}
