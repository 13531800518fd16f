import { escape as escapeHtml } from 'lodash-es'
import { stripHtml } from '../../conversation'
import { space, type Favorite } from '../../../shared/service/space'
import { drawToHtml } from '../../markdown'
import { call } from '../../shell/api/call'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'

const LONGEST_NAME = 20

/** @param html of the answer */
export function buildFavorite(question: string, html: string): Favorite {
  const text = `问：${escapeHtml(question)}\n\n答：${html}`
  return { text, fileName: stripHtml(text).slice(0, LONGEST_NAME), icon: '', originFrom: '来自Ondrel问答' }
}

/**
 * Keeps a question with its answer in the personal space. The text is drawn anew: the page may show only a part.
 * @param picture address of the picture that belongs to the answer
 */
export async function handleFavorite(question: string, answer: string, picture: string): Promise<void> {
  try {
    const text = answer.trim() && (await drawToHtml(answer))
    await call(space.keep, { body: buildFavorite(question, text + (picture && `<img src="${escapeHtml(picture)}">`)) })
    void popups.message.success('收藏成功，前往“收藏夹-对话”查看')
  } catch (error) {
    tellFailure(error, '收藏失败')
  }
}
