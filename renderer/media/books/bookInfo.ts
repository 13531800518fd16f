import type { ChatRecord } from '../../conversation'
import type { Id } from '../../../shared/service/endpoint'

/** The folder of saved books, one of them, or a new one made of answers. */
export type PictureBookModalInfo =
  | { show: 'list' }
  | { show: 'detail'; bookId: Id; bookTitle: string }
  | {
      show: 'create'
      /** Chosen questions and answers; the answers become pages. */
      bookNewData: readonly ChatRecord[]
      /** Ends the choice. */
      clearStatus?: () => void
    }
