/*
 * Pins down which request bodies count as the same request, since an equal key lets a newer
 * request cancel an older one. Each row is keyed once as POST and once as post at one address, so
 * letter case must not matter and the body alone decides.
 */
import { expect, test } from 'vitest'
import { requestKey } from './requestKey'

const address = 'http://service.test/a'
function form(fields: Record<string, string | File>): FormData {
  const data = new FormData()
  for (const [name, value] of Object.entries(fields)) data.append(name, value)
  return data
}
const file = (text: string, name: string, uid = '') =>
  Object.assign(new File([text], name, { lastModified: 5 }), uid && { uid })

// Bytes 200 and 201 stay distinct in latin1; decoded as UTF-8, both would become the same
// replacement sign.
test.each<[string, BodyInit | undefined, BodyInit | undefined, boolean]>([
  ['no body', undefined, undefined, true],
  ['same text', '{"a":1}', '{"a":1}', true],
  ['same form', form({ code: '1' }), form({ code: '1' }), true],
  ['other value in a form', form({ code: '1' }), form({ code: '2' }), false],
  ['other bytes', new Uint8Array([1, 200]), new Uint8Array([1, 201]), false],
  ['same file', form({ file: file('ab', 'a.txt') }), form({ file: file('ab', 'a.txt') }), true],
  ['file of another size', form({ file: file('ab', 'a.txt') }), form({ file: file('abc', 'a.txt') }), false],
  ['the same file picked twice', file('ab', 'a.txt', '1'), file('ab', 'a.txt', '2'), false],
])('%s: one request %#', (_why, one, other, same) => {
  expect(
    requestKey({ method: 'POST', address, body: one }) === requestKey({ method: 'post', address, body: other }),
  ).toBe(same)
})
