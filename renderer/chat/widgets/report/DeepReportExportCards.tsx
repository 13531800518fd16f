/*
 * Draws one button for each form of a report whose link is there. The Word, PDF and Markdown links
 * are downloaded, the HTML link opens in a canvas beside the chat, and the Markdown link also
 * serves for making slides where the surroundings provide makeSlides. Each button keeps its own
 * busy state, so one slow download doesn't block the others.
 */
import { useAtomValue } from 'jotai'
import { type ReactNode, useContext, useState } from 'react'
import { AnswerPlacesContext, type ShownReport } from '../../../answers'
import { currentChatId } from '../../../conversationList'
import { showBeside } from '../../../preview'
import { fileIcon } from '../../../shell/ui/things/fileIcon'
import { downloadReportFile } from '../../actions/reportFiles'
import { CodeCanvas } from './CodeCanvas'
import css from './report.module.css'

interface DeepReportExportCardsProps {
  links: ShownReport['links']
  /** Of the report. */
  sid: string
  title: string
}

/** The other forms in which a report can be had. Only those that the service has made are shown. */
export function DeepReportExportCards({ links, sid, title }: DeepReportExportCardsProps) {
  const { makeSlides } = useContext(AnswerPlacesContext)
  const chatId = useAtomValue(currentChatId)
  const { wordLink, htmlLink, shareKey = '', pdfLink, mdLink } = links
  // The canvas is keyed by its code because it hands the code over only on its first load; a new
  // page therefore mounts a new canvas. The panel itself is keyed by the report, and its name
  // matches neither button of ReportTools, so none of them shows as expanded.
  const showPage = (code: string): void =>
    showBeside({ name: 'HTML', key: sid, element: <CodeCanvas key={code} code={code} shareKey={shareKey} /> })
  // A shareKey alone draws nothing, as it is only passed on to the canvas that htmlLink opens.
  if (!wordLink && !htmlLink && !pdfLink && !mdLink) return null
  return (
    <section aria-label="可生成以下格式">
      <p className={css.heading}>可生成以下格式:</p>
      <div className={css.cards}>
        {wordLink && (
          <DocumentExportCard
            title="导出为Word"
            id="Docx"
            fileType="doc"
            onClick={() => downloadReportFile(wordLink)}
          />
        )}
        {mdLink && makeSlides && (
          <DocumentExportCard
            title="生成PPT"
            id="生成PPT"
            fileType="ppt"
            onClick={() => makeSlides({ chatId, title, link: mdLink })}
          />
        )}
        {htmlLink && (
          <DocumentExportCard title="导出为HTML" id="HTML" fileType="html" onClick={() => showPage(htmlLink)} />
        )}
        {pdfLink && (
          <DocumentExportCard title="导出为PDF" id="PDF" fileType="pdf" onClick={() => downloadReportFile(pdfLink)} />
        )}
        {mdLink && (
          <DocumentExportCard
            title="导出为MarkDown"
            id="MarkDown"
            fileType="md"
            onClick={() => downloadReportFile(mdLink)}
          />
        )}
      </div>
    </section>
  )
}

interface DocumentExportCardProps {
  title: string
  /**
   * Drawn as the label of the button; title is only its tooltip.
   */
  id: ReactNode
  fileType: string
  onClick: () => void | Promise<void>
}

function DocumentExportCard({ title, id, fileType, onClick }: DocumentExportCardProps) {
  const [isLoading, setLoading] = useState(false)
  const handleClick = async (): Promise<void> => {
    // Drops a second click while the first is still at work, so that a file isn't fetched twice.
    if (isLoading) return
    setLoading(true)
    // Handlers that return nothing, like the one for HTML, may be awaited too; the button is then
    // busy only for a moment.
    await onClick()
    setLoading(false)
  }
  return (
    <button type="button" title={title} aria-busy={isLoading} onClick={() => void handleClick()}>
      <img src={fileIcon(fileType)} alt="" width="28" height="28" />
      {id}
    </button>
  )
}
