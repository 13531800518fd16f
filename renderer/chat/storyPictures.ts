/** Each page of a picture book gets a picture, which can be drawn anew. */
import { getDefaultStore } from 'jotai'
import { type ChatAnswerRecord, firstText, isBusy, pictureBookLoadingAtom, bookRolesAtom } from '../conversation'
import { getStoryDraw } from '../agents'
import { tellAnswering } from '../conversationList'
import { CLIENT_ERROR, ClientError, failureText } from '../shell/api'
import { popups } from '../shell/popups'
import type { ChatPage } from './ChatPage'

/**
 * Stands in when failureText has no words for the error.
 */
const FAILED = '这一页没能画出来，请再试一次'

const { get } = getDefaultStore()

/** @param isAgain in place of the picture that the page has, or should have had */
export async function drawPicture(page: ChatPage, answer: ChatAnswerRecord, isAgain = false): Promise<void> {
  const { conversation, session } = page
  // Read before the wait, so both setIn calls below name the same book even if the session has
  // moved to another conversation by then.
  const { chatId: book } = session.state
  // An answer without a treeId counts as part of the last tree; with no trees either, the id is
  // empty.
  const chatId = answer.treeId ?? session.state.trees.at(-1)?.chatId ?? ''
  // Ids are compared as strings, so 12 matches '12'. Several matching roles are joined with 、 into
  // one text.
  const roles = get(bookRolesAtom).filter(({ childChatId }) => String(childChatId) === String(chatId))
  const role = roles.map(({ name }) => name).join('、')
  conversation.amend(answer, { pictureLoading: true })
  pictureBookLoadingAtom.setIn(book, true)
  try {
    const drawn = await getStoryDraw({
      role,
      text: answer.message,
      chatId,
      sid: firstText(answer.sid),
      edit: isAgain,
    })
    // A reply without a url is thrown, so it ends in the same catch as a failed request.
    if (!drawn?.url) throw new ClientError(CLIENT_ERROR.business, drawn?.error)
    conversation.amend(answer, { url: drawn.url, type: 'picture', error: '' })
  } catch (error) {
    console.warn('A page got no picture', error)
    const reason = failureText(error, FAILED) ?? FAILED
    // A failed redraw keeps the old picture and only pops up the reason; a page without one stores
    // the reason in its record.
    if (answer.url) void popups.message.error(reason)
    else conversation.amend(answer, { type: 'picture', error: reason })
  }
  // Reached after success and failure alike, as the catch doesn't rethrow.
  conversation.amend(answer, { pictureLoading: false })
  pictureBookLoadingAtom.setIn(book, false)
}

export function redrawPicture(page: ChatPage, answer: ChatAnswerRecord): void {
  if (isBusy(page.session.state) || get(pictureBookLoadingAtom)) tellAnswering()
  else void drawPicture(page, answer, true)
}
