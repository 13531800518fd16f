import type { ChatAnswerRecord } from '../../conversation'
import { changeMultiModeModalInfo } from '../state'

/** Shows answers as the pages of a new picture book. */
export const createBook = (pages: readonly ChatAnswerRecord[], onSaved: () => void): void =>
  changeMultiModeModalInfo({
    type: 'picture-book-modal',
    modalInfo: { show: 'create', bookNewData: pages, clearStatus: onSaved },
  })
