import type { AnswerOf } from '../../../shared/service/endpoint'
import { taskFiles } from '../../../shared/service/taskAssistant'
import { CLIENT_ERROR, ClientError } from '../../shell/api'
import { call } from '../../shell/api/call'

const UPLOAD_REFUSED = '签发上传 URL 失败'

/** Where the file may be put, and under which key it is found then. */
export async function requestAttachmentUploadUrl(
  body: { chatId: number; filename: string; mimeType: string },
  signal: AbortSignal,
): Promise<AnswerOf<typeof taskFiles.uploadAddress>> {
  const asked = call(taskFiles.uploadAddress, { body, signal, mustAnswer: true, heedsFlag: true })
  const place = await withReason(asked, UPLOAD_REFUSED)
  if (!place?.uploadUrl || !place.storageKey) throw new ClientError(CLIENT_ERROR.business, UPLOAD_REFUSED)
  return place
}

/** Addresses under which stored files can be seen and had for a while. */
export async function presignArtifacts(body: { chatId: number; storageKeys: string[] }) {
  const signed = await withReason(call(taskFiles.presign, { body, heedsFlag: true }), '签发下载 URL 失败')
  return signed?.urls ?? []
}

/** Says what has failed, unless the service gave a reason of its own. */
async function withReason<Answer>(asked: Promise<Answer>, what: string): Promise<Answer> {
  try {
    return await asked
  } catch (error) {
    if (!(error instanceof ClientError) || error.code === CLIENT_ERROR.notSignedIn) throw error
    const { code, msg, detail } = error
    if (code === CLIENT_ERROR.transport) throw new ClientError(code, `${what}: ${msg}`, detail)
    throw new ClientError(code, msg || what, detail)
  }
}
