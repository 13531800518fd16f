/*
 * Connects the file endpoints with an account's library and with the topics of its conversations.
 * Ids in a call are first resolved to library entries, and those same objects are then put into
 * topics or taken out, so membership is tested by identity. Binding touches the last topic of a
 * conversation, while unbinding and forgetting go through all of its topics.
 */
import { CHAT_TYPE } from '../../shared/files'
import { files, type NewFile } from '../../shared/service/files'
import { conversationNamed, listOf } from '../conversations/routes'
import type { Topic } from '../conversations/store'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { idOf, keepFile, type LibraryFile, libraryOf, statusOf, toStoredFile } from './library'
import { extensionOf } from './types'

export const fileRoutes = [
  answers(files.save, (call) => {
    const sent = call.record() as unknown as NewFile
    // Looked up before the file is kept: if this throws, nothing has been stored and no upload
    // counted.
    const topic = sent.chatId ? conversationNamed(call, 'chatId').topics.at(-1) : undefined
    const file = keepFile(call.requireAccount(), sent)
    if (topic) bind(topic, [file], sent.businessType)
    return idOf(file)
  }),
  answers(files.bind, bindNamed),
  answers(files.cancel, (call) => {
    const key = call.text('fileBusinessKey')
    const library = libraryOf(call.requireAccount())
    // Uploads to the space may store an empty key, so without the check of `key` a call that
    // brings none would match such a file instead of falling back on its ids.
    const file = [...library.values()].find(({ fileBusinessKey }) => key && fileBusinessKey === key)
    forget(call, file ? [file] : named(call))
  }),
  answers(files.unbind, (call) => {
    const gone = named(call)
    for (const topic of conversationNamed(call, 'chatId').topics)
      topic.files = topic.files.filter((file) => !gone.includes(file))
  }),
  answers(files.remove, (call) => forget(call, named(call))),
  answers(files.progress, (call) => Object.fromEntries(named(call).map((file) => [idOf(file), statusOf(file)]))),
  answers(files.progressWithReasons, (call) =>
    Object.fromEntries(
      named(call).map((file) => {
        const { fileStatus = 0, errorMsg = '' } = toStoredFile(file)
        return [idOf(file), { fileStatus, errorMsg }]
      }),
    ),
  ),
  answers(files.pdf, (call) => {
    const [file] = named(call)
    if (file && extensionOf(file.fileName) === 'pdf') return file.fileUrl
    throw new Refusal('本地服务不能把这种文件转换为 PDF')
  }),
  answers(files.processing, (call) =>
    [...libraryOf(call.requireAccount()).values()]
      .filter((file) => file.readyAt > Date.now() && file.fileName.includes(call.text('keyWord')))
      .map(toStoredFile),
  ),
]

/** The files that a call names, singly or in lists; ids that nobody knows are passed over. */
function named(call: Call): LibraryFile[] {
  // The library is keyed by strings, so an id sent as the number 7 is looked up as '7'.
  const library = libraryOf(call.requireAccount())
  const ids = ['fileId', 'linkId', 'fileIds', 'linkIds'].flatMap((name) => call.all(name))
  return ids.flatMap((id) => library.get(String(id)) ?? [])
}

function bindNamed(call: Call) {
  const topic = conversationNamed(call, 'chatId').topics.at(-1)
  const businessType = call.text('businessType')
  // `Number('')` would be 0, which `??` in `bind` would accept as a type.
  if (topic) bind(topic, named(call), businessType ? Number(businessType) : undefined)
}

function bind(topic: Topic, added: LibraryFile[], businessType?: number) {
  topic.files.push(...added.filter((file) => !topic.files.includes(file)))
  // A type given by the call wins over that of the first added file; with neither, the topic falls
  // back to MultiDocument.
  topic.businessType = businessType ?? added[0]?.businessType ?? CHAT_TYPE.MultiDocument
}

function forget(call: Call, gone: LibraryFile[]) {
  const library = libraryOf(call.requireAccount())
  for (const file of gone) library.delete(String(idOf(file)))
  for (const topic of listOf(call).flatMap(({ topics }) => topics))
    topic.files = topic.files.filter((file) => !gone.includes(file))
}
