import { getDefaultStore } from 'jotai'
import type { ReportFile } from '../answers'
import { reportForSlidesAtom } from './state'

export { PptOutlinePanel } from './PptOutlinePanel'
export { PptTemplatePicker } from './PptTemplatePicker'
export { refuseSlides } from './refuseSlides'
export { SlidesAction } from './SlidesAction'

/** Opens the dialog that leads from a report to its slides. */
export const makeSlides = (report: ReportFile): void => getDefaultStore().set(reportForSlidesAtom, report)
