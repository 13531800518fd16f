/** Where the files of the dialogs go. A failure has a sentence for the user in any case. */
import type { Id } from '../../shared/service/endpoint'
import { parseWithoutNulls } from '../../shared/nulls'
import type { ApiEnvelope } from '../../shared/service/envelope'
import { CLIENT_ERROR, ClientError, failureText, openEnvelope } from '../shell/api'
import { config } from '../shell/environment'
import { intoObjectStore, type QueuedFile, sendWithProgress, type UploadNews } from '../uploads'
import { getChatFileSign, uploadStrandFile } from './pluginsApi'

type Store = (item: QueuedFile, news: UploadNews<string>) => Promise<string>

/** A failure that has no words for the user gets these. */
export async function orSay<T>(sentence: string, run: () => Promise<T>): Promise<T> {
  try {
    return await run()
  } catch (error) {
    const reason = failureText(error, sentence)
    throw reason ? new ClientError(CLIENT_ERROR.business, reason) : error
  }
}

/** Resolves the file's address. */
export const storeFile: Store = (item, news) => orSay('上传失败，请重试', () => intoObjectStore(item, news))

/** For pictures, which the service looks at before. */
export const storeInspected: Store = (item, news) =>
  orSay('上传失败，请重试', () => intoObjectStore(item, { ...news, isInspected: true }))

/** As a source of articles; resolves the name that it has there. */
export const storeReference: Store = async (item, news) => {
  const url = await storeFile(item, news)
  return orSay('Strandix开小差了，请稍后重试', async () =>
    String((await uploadStrandFile({ filename: item.name, url }))!.fileId),
  )
}

const UPLOAD_LIMIT_MS = 160_000

/** To the service that reads documents; resolves the name that this gives it. */
export const storeDocument: Store = (item, news) => orSay('获取签名失败', () => uploadDocument(item, news))

async function uploadDocument(...[{ file }, { signal, onProgress }]: Parameters<Store>): Promise<string> {
  const sign = await getChatFileSign()
  const form = new FormData()
  form.set('file', file!)
  form.set('needSummary', 'true')
  form.set('fileType', 'wiki')
  const limit = AbortSignal.timeout(UPLOAD_LIMIT_MS)
  try {
    const { text } = await sendWithProgress(`${config.CHATFILE_URL}/fileUpload`, { ...sign }, form, {
      signal: AbortSignal.any([signal, limit]),
      onProgress,
    })
    const stored = (await openEnvelope(parseWithoutNulls(text) as ApiEnvelope)) as { fileId?: Id } | undefined
    if (stored?.fileId) return String(stored.fileId)
  } catch (error) {
    // what took too long looks like something that was given up
    if (!limit.aborted) throw error
  }
  throw new ClientError(CLIENT_ERROR.transport)
}
