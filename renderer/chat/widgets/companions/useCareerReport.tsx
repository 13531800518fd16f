import { Button, Modal } from 'antd'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useChat } from '../../../conversation'
import type { CareerReport } from '../../../../shared/service/characters'
import { requestSpecialPrompt } from '../../../agents'
import { useAiCharacterStore } from '../../../conversationList'
import { popups } from '../../../shell/popups'
import { tellFailure } from '../../../shell/tellFailure'
import type { ChatPage } from '../../ChatPage'
import { drawHistoryLine } from '../../newTopic'
import { CareerReportPoster } from './CareerReportPoster'
import css from './companions.module.css'

/** Of a burst of clicks the last one counts. */
const PAUSE_MS = 1500

/** Lets a character judge the user's career, and makes a picture of it. */
export function useCareerReport(page: ChatPage) {
  const chatId = useChat(page.session, (state) => state.chatId)
  const [isReporting, setReporting] = useState(false)
  const [report, setReport] = useState<CareerReport | null>(null)
  const [picture, setPicture] = useState('')
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** Counts reports and conversations: what comes late belongs to an earlier one. */
  const turn = useRef(0)

  const reset = useEffectEvent((): void => {
    turn.current++
    clearTimeout(timer.current)
    setReporting(false)
    setReport(null)
    setPicture('')
  })
  useEffect(() => () => reset(), [chatId])

  const load = async (): Promise<void> => {
    const own = ++turn.current
    try {
      const { personalityId } = useAiCharacterStore.getState()
      const answer = await requestSpecialPrompt({ chatId, personalityId })
      if (own !== turn.current) return
      if (!answer?.extra) throw new Error('The service gave no report')
      setReport(answer.extra)
    } catch (error) {
      if (own !== turn.current) return
      setReporting(false)
      tellFailure(error, '请求出错')
    }
  }
  const createReport = (): void => {
    setReporting(true)
    clearTimeout(timer.current)
    timer.current = setTimeout(() => void load(), PAUSE_MS)
  }
  const handleDrawn = async (poster: HTMLElement): Promise<void> => {
    const own = turn.current
    try {
      const { domToJpeg } = await import('modern-screenshot')
      const scale = devicePixelRatio < 3 ? devicePixelRatio : 2
      const address = await domToJpeg(poster, { scale, quality: 1 })
      if (own !== turn.current) return
      setPicture(address)
      void drawHistoryLine(page)
    } catch (error) {
      if (own !== turn.current) return
      console.warn('The poster was not made', error)
      void popups.message.error('系统错误！请稍后重试！')
      setReport(null)
    }
    setReporting(false)
  }
  const close = (): void => {
    setPicture('')
    setReport(null)
  }

  const element = (
    <>
      {report && !picture && <Drawing report={report} onDrawn={(poster) => void handleDrawn(poster)} />}
      <Modal
        open={picture !== ''}
        title={report?.role}
        width={420}
        centered
        closable={{ 'aria-label': '关闭' }}
        footer={
          <Button
            type="primary"
            onClick={() => {
              Object.assign(document.createElement('a'), { href: picture, download: `${report?.role}.jpg` }).click()
              close()
            }}
          >
            下载海报
          </Button>
        }
        onCancel={close}
      >
        <img src={picture} alt={`${report?.role}：${report?.comment}`} className={css.poster} />
      </Modal>
    </>
  )
  return { createReport, isReporting, element }
}

/** Out of sight, only as long as its picture is taken. */
function Drawing({ report, onDrawn }: { report: CareerReport; onDrawn: (poster: HTMLElement) => void }) {
  const frame = useRef<HTMLDivElement>(null)
  const tell = useEffectEvent(onDrawn)
  useEffect(() => {
    const poster = frame.current?.firstElementChild
    if (poster instanceof HTMLElement) tell(poster)
  }, [])
  return (
    <div ref={frame} aria-hidden="true" className={css.outOfSight}>
      <CareerReportPoster data={report} />
    </div>
  )
}
