import type { Id } from '../../../shared/service/endpoint'
import type { ChatAnswerRecord } from '../../conversation'

/** The folder of saved books, one of them, or a new one. */
export type PictureBookModalInfo =
  | { show: 'list' }
  | { show: 'detail'; bookId: Id; bookTitle: string }
  | {
      show: 'create'
      /** Its pages. */
      bookNewData: readonly ChatAnswerRecord[]
      /** Told when it is saved: the choice of answers ends. */
      clearStatus: () => void
    }
