/*
 * Binds the editor's endpoints to the articles, discussions, picture options and streamed answers
 * behind them. Handlers are first listed plainly, and then each is wrapped so that the identity
 * record of the call is checked before it runs. Uploaded files and exported documents both go
 * through store, which puts the bytes away under a fresh name and returns their address.
 */
import { editor } from '../../shared/service/editor'
import { streams } from '../answers/streams'
import { keepFile } from '../files/library'
import { keepObject } from '../files/objects'
import { addressOf } from '../files/storage'
import { extensionOf } from '../files/types'
import type { Call } from '../http/Call'
import { sendEnvelope } from '../http/envelope'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { currentOf, findArticle, listVersions, readArticle, saveArticle } from './articles'
import { complete } from './completions'
import { discussionOf } from './discussions'
import { publicKeyText, readBaseParam } from './identity'
import { pictureOptions } from './pictureOptions'

const UNREADABLE = 401

const articleOf = (call: Call) => findArticle(call.requireAccount(), call.text('fileId'))

const routes: Route[] = [
  answers(editor.publicKey, () => ({ publicKey: publicKeyText() })),
  answers(editor.history, (call) => {
    // The first call for an answer also begins its discussion and creates its document, so reading
    // the history can write.
    const { conversation, discussion } = discussionOf(call)
    return { chatId: conversation.id, chatName: conversation.name, historyList: discussion.rounds }
  }),
  answers(editor.article, (call) => readArticle(articleOf(call), Number(call.text('version')) || undefined)),
  answers(editor.versions, (call) => ({ versions: listVersions(articleOf(call)) })),
  answers(editor.save, (call) => {
    const [title, content, richContent] = ['title', 'content', 'richContent'].map((name) => call.text(name))
    return saveArticle(articleOf(call), { title: title ?? '', content: content ?? '', richContent })
  }),
  answers(editor.uploadToSpace, async (call) => {
    const { title, content } = currentOf(articleOf(call))
    // The title is kept apart from the content, so the exported file gets it back as its first
    // heading.
    const address = await store(call, 'md', Buffer.from(`# ${title}\n\n${content}\n`))
    keepFile(call.requireAccount(), {
      fileName: `${title || '未命名文档'}.md`,
      fileSize: content.length,
      fileUrl: address,
      fileBusinessKey: '',
    })
    sendEnvelope(call.response, call.path, { code: 0, desc: '已存入个人空间' })
  }),
  answers(editor.uploadAttachment, async (call) => {
    call.requireAccount()
    const file = call.fields.file?.at(-1)
    // The last value of the field counts if there are several. A missing one, or plain text under
    // that name, is refused here.
    if (!(file instanceof File)) throw new Refusal('请选择文件')
    if (file.name.includes('失败')) throw new Refusal('文件内容无法识别')
    const url = await store(call, extensionOf(file.name), new Uint8Array(await file.arrayBuffer()))
    const id = url.split('/').at(-1)?.split('.')[0]
    return {
      url,
      fileId: id,
      attachmentId: id,
      contentType: file.type,
      fileName: file.name,
      fileSize: file.size,
      parseStatus: 1,
    }
  }),
  { ...editor.completions, answer: streams(complete) },
  answers(editor.rewriteInstruction, (call) => {
    // Quotes at most 20 characters, with an ellipsis only if something was cut off.
    const quote = call.text('quote')
    return `下面用三种写法改写“${quote.slice(0, 20)}${quote.length > 20 ? '……' : ''}”，请选一个。`
  }),
  answers(editor.chooseRewrite, (call) => void call.requireAccount()),
  answers(editor.imageDicts, pictureOptions),
]

/** Answers the address of the stored bytes. */
async function store(call: Call, extension: string, bytes: Uint8Array): Promise<string> {
  // An empty extension leaves out the dot as well, so the name never ends in one because of it.
  const name = `editor-${crypto.randomUUID()}${extension && `.${extension}`}`
  await keepObject(name, [bytes])
  return addressOf(call.origin, name)
}

export const editorRoutes: Route[] = routes.map(({ answer, ...route }) => ({
  ...route,
  answer: (call) => {
    // A call without the header passes, since readBaseParam then gives undefined; only a record
    // that can't be decrypted or parsed is refused. The check stands before the answer, so a
    // refused call stores nothing and starts no stream.
    if (readBaseParam(call.request.headers) === 'unreadable') throw new Refusal('身份信息无法读取', UNREADABLE)
    return answer(call)
  },
}))
