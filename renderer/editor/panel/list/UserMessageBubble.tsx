/*
 * Draws a user's question. The message is first normalized, and the result feeds two things: the
 * request handed to Question, and the content drawn inside it. What the question is about stands
 * first, then the instruction, then the text; a picture takes the place of a quote when both are
 * there.
 */
import { FoldedText, Question } from '../../../answers'
import { showPictures } from '../../../preview'
import { Picture } from '../../../shell/ui/things/Picture'
import type { EditorChatMessage } from '../../chat/EditorChatMessage'
import { normalizeUserMessage } from './normalizeUserMessage'
import css from './UserMessageBubble.module.css'

/** A question, with what it is about. */
export function UserMessageBubble({ message }: { message: EditorChatMessage }) {
  const { text, quote, articleImageUrl, instruction, attachments } = normalizeUserMessage(message)
  // The first that isn't empty wins: a question with only a quote hands the quote on as its
  // message. With a picture alone this stays empty, and the request below falls back to the
  // picture's address.
  const shown = text || instruction || quote || ''
  return (
    <Question
      request={{
        origin: 'req',
        message: shown || (articleImageUrl ?? ''),
        artifacts: attachments.map((file) => ({ ...file })),
      }}
      content={
        <>
          {articleImageUrl ? (
            <span className={css.about}>
              <button
                type="button"
                aria-label="预览引用图片"
                onClick={() => showPictures([{ url: articleImageUrl, fileName: '图片引用' }])}
              >
                <Picture src={articleImageUrl} />
              </button>
              图片引用
            </span>
          ) : (
            quote && (
              <q className={css.about} title={quote.length > 15 ? quote.replace(/\s+/g, ' ').trim() : undefined}>
                {quote}
              </q>
            )
          )}
          {instruction && instruction !== text && <strong>{instruction} · </strong>}
          <FoldedText text={text} />
        </>
      }
    />
  )
}
