/*
 * Checks how the text of a film is cut into pieces and how a changed film is written back as an
 * answer. The two must fit together: piecesOf has to read what writeEditedFilm wrote, or a film
 * could be changed only once.
 */
import { expect, test } from 'vitest'
import { transformMultiModal } from '../../conversation'
import { piecesOf, sentencesOf, writeEditedFilm } from './editedFilm'

const film = (content: string) => ({
  origin: 'resp' as const,
  message: `\`\`\`multi_video\n${JSON.stringify({ args: { parameters: { content } } })}\n\`\`\``,
})
const choice = {
  avatar: { oldId: 7, name: '小雨', picUrl: 'p' },
  speaker: { vcn: 'calm', name: '沉稳', picUrl: 's', audioUrl: 'a' },
  music: { name: '清晨', audioUrl: 'm' },
}

test.each([
  ['你好。见。', ['你好', '见', ''], ['你好', '见']],
  ['你好。见', ['你好', '见'], ['你好', '见']],
])('"%s" is changed a sentence at a time', (content, pieces, sentences) => {
  expect(piecesOf(film(content))).toEqual(pieces)
  expect(sentencesOf(pieces)).toEqual(sentences)
})

test('a changed film says the same, with a background behind each piece, and can be changed again', () => {
  // The lengths 2, 1 and 0 give the ranges 0 to 2, 2 to 3 and 3 to 3. The last piece has no
  // background, so JSON drops its value field.
  const pieces = ['你好', '见', '']
  const message = writeEditedFilm(pieces, { ...choice, backgrounds: ['b1', 'b2', undefined] })
  expect(transformMultiModal(message)).toEqual({
    type: 'multi_video_edited',
    data: {
      startProps: { ava: '7', vcn: 'calm', bgm: 'm', bgi: 'b1', editMode: true, thumbnail: 'b1' },
      bgiProps: [
        { value: 'b1', wb: 0, we: 2, type: 'background_image' },
        { value: 'b2', wb: 2, we: 3, type: 'background_image' },
        { wb: 3, we: 3, type: 'background_image' },
      ],
      content: '你好。见。',
    },
  })
  expect(piecesOf({ origin: 'resp', message })).toEqual(pieces)
})
