/*
 * Sends an API answer as JSON that may not be cached. Paths under `vedrix/` get the editor's
 * shape, others the common one, and either passes through withNulls() before it is serialized.
 */
import type { ServerResponse } from 'node:http'
import { BUSINESS_CODE, type ApiEnvelope } from '../../shared/service/envelope'
import { EDITOR_SUCCESS, type EditorApiResponse } from '../../shared/service/editor'
import { withNulls } from '../control/nulls'

/** Answers a call of `path`: the editor service has an envelope of its own. */
export function sendEnvelope(response: ServerResponse, path: string, answer: ApiEnvelope, status = 200) {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' })
  const envelope = path.startsWith('vedrix/')
    ? withNulls('EditorApiResponse', toEditorEnvelope(answer))
    : withNulls('ApiEnvelope', answer)
  response.end(JSON.stringify(envelope))
}

/**
 * Success is the one code that is translated; others pass unchanged, and a missing text becomes
 * empty.
 */
const toEditorEnvelope = ({ code, desc = '', data }: ApiEnvelope): EditorApiResponse => ({
  timestamp: Date.now(),
  code: code === BUSINESS_CODE.success ? EDITOR_SUCCESS : code,
  message: desc,
  data,
})
