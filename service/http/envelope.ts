import type { ServerResponse } from 'node:http'
import { BUSINESS_CODE, type ApiEnvelope } from '../../shared/service/envelope'
import { EDITOR_SUCCESS, type EditorApiResponse } from '../../shared/service/editor'

/** Answers a call of `path`: the editor service has an envelope of its own. */
export function sendEnvelope(response: ServerResponse, path: string, answer: ApiEnvelope, status = 200) {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' })
  response.end(JSON.stringify(path.startsWith('vedrix/') ? toEditorEnvelope(answer) : answer))
}

const toEditorEnvelope = ({ code, desc = '', data }: ApiEnvelope): EditorApiResponse => ({
  timestamp: Date.now(),
  code: code === BUSINESS_CODE.success ? EDITOR_SUCCESS : code,
  message: desc,
  data,
})
