/*
 * Checks that both copies of a large request body are emptied while the message stays readable
 * JSON with its other fields unchanged.
 */
import { expect, test } from 'vitest'
import { withoutUploads } from './withoutUploads'

test('an upload is cut out of a paused request, and everything around it stays', () => {
  // Holds what could end the cut too early: quotes, a backslash before a quote, and a bracket. Its
  // 18 characters, repeated, make 1.8 million, above the 1,048,576 bytes under which messages come
  // back untouched.
  const body = 'he said "\\" and ] '.repeat(100_000)
  // `method` has to stay the first key, since the message is recognised by its opening bytes.
  const message = {
    method: 'Fetch.requestPaused',
    params: {
      requestId: '1',
      request: {
        url: 'https://service.test/upload',
        postData: body,
        postDataEntries: [{ bytes: Buffer.from(body).toString('base64') }, { bytes: 'QUJD' }],
        headers: { 'X-Name': '"quoted"' },
      },
      resourceType: 'Fetch',
    },
  }
  const slim = withoutUploads(Buffer.from(JSON.stringify(message)))
  expect(JSON.parse(String(slim))).toEqual({
    ...message,
    params: { ...message.params, request: { ...message.params.request, postData: '', postDataEntries: [] } },
  })
})
