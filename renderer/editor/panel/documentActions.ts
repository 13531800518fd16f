/** What the document's menus want of the assistant. */
import { createAIConfigBuilder } from '../document/aiConfig'
import type { AIConfig, EditorAction } from '../records'
import { editorMessage } from '../service/editorMessage'
import type { EditorChat } from './EditorChat'
import type { QuestionDraft, QuoteImage } from './input/QuestionDraft'
import type { MultiModelRewriteCoordinator } from './rewrites/MultiModelRewriteCoordinator'
import { tellRefusal } from './tellRefusal'

/**
 * The question that is asked for each menu type. A type without an entry ends in an error message,
 * and the chat is not asked.
 */
const EDITOR_AI_ACTIONS: Record<string, string> = {
  polish: '帮我把这段话润色一下',
  summarize: '帮我把这段话缩写一下',
  expand: '帮我把这段话扩写一下',
  globalpolish: '帮我把这段话润色一下',
  score: '请对我的简历进行综合评分和分析',
}
/** What three models can do with a passage. */
const REWRITES: Record<string, string> = { polish: '润色', summarize: '缩写', expand: '扩写', continue: '续写' }
/**
 * With these the quote stays empty, and the content of the document travels as the full text
 * alone.
 */
const ABOUT_ALL = ['globalpolish', 'score']

interface Assistant {
  chat: EditorChat
  draft: QuestionDraft
  rewrites: MultiModelRewriteCoordinator
  onAction?: EditorAction
}

interface AIPick {
  type: string
  label: string
  content: string
  fullContent: string
}

interface SentImage {
  src: string
  alt?: string
  title?: string
}

/** Takes what is meant for the assistant; the rest goes to whoever opened the editor. */
export const createActionHandler =
  ({ chat, draft, onAction }: Assistant): EditorAction =>
  (action, payload) => {
    if (action === 'ai_button') {
      const { type, label, content, fullContent } = payload as AIPick
      const text = EDITOR_AI_ACTIONS[type]
      if (!text) return void editorMessage.error('AI选项配置错误')
      const quote = ABOUT_ALL.includes(type) ? '' : content
      // A full text that is given here is used as it is; the chat reads the document itself only
      // when this is undefined. What comes back is the reason for a refusal, or null.
      return tellRefusal(chat.ask({ text, quote, instruction: label, fullText: fullContent }))
    }
    if (action === 'submit_image_to_ai') {
      void draft.drawPicture({ quoteImage: quoteImageOf(payload as SentImage) })
      return void editorMessage.success('图片已设置为引用，进入图片生成模式')
    }
    return onAction?.(action, payload)
  }

/** Addresses of uploaded files tell what they are. */
export function quoteImageOf({ src, alt, title }: SentImage): QuoteImage {
  // A relative path can't be parsed and has no parameters to read, so its last segment serves as
  // the name: "files/cat.png" gives "cat.png", a temporary id and no size.
  const query = URL.canParse(src) ? new URL(src).searchParams : null
  const name = query ? query.get('fileName') : src.split('/').at(-1)
  // An empty parameter falls through to the next choice just like a missing one. The size of
  // "fileSize=2048" is 2048; a missing, unreadable or zero size becomes undefined.
  return {
    src,
    fileName: name || alt || title || 'image.png',
    fileId: query?.get('fileId') || `temp_${crypto.randomUUID()}`,
    fileSize: Number.parseInt(query?.get('fileSize') ?? '', 10) || undefined,
  }
}

export const createAIConfig = ({ draft, rewrites, onAction }: Assistant): AIConfig =>
  createAIConfigBuilder()
    .enable()
    .withRewrite({
      enabled: true,
      // A type that the table lacks still starts a rewrite, under the general wording.
      onRequest: (type) => tellRefusal(rewrites.startMultiModelRewrite(REWRITES[type] ?? '改进')),
      onOpenChat: (text) => draft.askAbout(text),
      onEnterImageGenerationMode: (text) => void draft.drawPicture({ quote: text }),
      // A failed rewrite is told here and also passed on to whoever opened the editor, as an
      // action named "error".
      onError: (error) => {
        tellRefusal(error)
        void onAction?.('error', { type: 'ai_rewrite_failed', error })
      },
      processing: false,
      currentOperation: null,
    })
    .build()
