/*
 * Draws the tools under a report: a button for the cited pages, one for the outline if there is
 * one, and the export cards. Both buttons go through toggle, which compares their name with the
 * panel that is open for this report. What is open is read from useBeside and not kept here, so a
 * panel closed elsewhere also resets its button.
 */
import type { ReactNode } from 'react'
import { type AnswerPartProps, citedPages, readReport } from '../../../answers'
import { type ChatAnswerRecord, firstText, isBusy } from '../../../conversation'
import { tellAnswering } from '../../../conversationList'
import { closeBeside, showBeside, useBeside } from '../../../preview'
import { DeepReportExportCards } from './DeepReportExportCards'
import { ResearchFrameworkPanel } from './ResearchFrameworkPanel'
import { SearchResultsPanel } from './SearchResultsPanel'
import css from './report.module.css'

const FRAMEWORK = '研究框架'

/** Opens the outline of a report beside it. */
export function showFramework(answer: ChatAnswerRecord): void {
  const { outline } = readReport(answer)
  if (!outline) return
  showBeside({ name: FRAMEWORK, key: firstText(answer.sid), element: <ResearchFrameworkPanel outline={outline} /> })
}

export function ReportTools({ answer, session }: AnswerPartProps) {
  const report = readReport(answer)
  const pages = citedPages(report)
  const sid = firstText(answer.sid)
  // Empty when the open panel belongs to another report; panels of two reports share their names,
  // and only the sid tells them apart.
  const shown = useBeside(({ panel }) => (panel?.key === sid ? panel.name : ''))
  // A report that cites no pages gets no outline button and no export cards either.
  if (pages.length === 0) return null

  const toggle = (name: string, show: () => void): void => {
    // While the session is busy a click neither opens nor closes a panel. Without a session this
    // check is skipped.
    if (session && isBusy(session.state)) tellAnswering()
    else if (shown === name) closeBeside()
    else show()
  }
  const button = (name: string, label: ReactNode, show: () => void) => (
    <button type="button" aria-expanded={shown === name} onClick={() => toggle(name, show)}>
      {label}
    </button>
  )
  return (
    <div className={css.tools}>
      <div className={css.chips}>
        {button('搜索结果', `${pages.length}篇溯源`, () =>
          showBeside({ name: '搜索结果', key: sid, element: <SearchResultsPanel pages={pages} /> }),
        )}
        {report.outline && button(FRAMEWORK, '查看研究框架', () => showFramework(answer))}
      </div>
      <DeepReportExportCards links={report.links} sid={sid} title={firstText(report.outline?.title, '研究报告')} />
    </div>
  )
}
