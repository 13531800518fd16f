import type { VmsAvatar, VmsMusic, VmsSpeaker } from '../../../shared/service/films'
import { asFields, type ChatAnswerRecord, firstText, transformMultiModal } from '../../conversation'

const END = '。'

/** What is said in a film, cut at each "。": a text that ends with one has an empty last piece. */
export function piecesOf({ message }: ChatAnswerRecord): string[] {
  const block = asFields(transformMultiModal(message)?.data)
  const { content } = asFields(asFields(block?.args)?.parameters) ?? block ?? {}
  return firstText(content).split(END)
}

/** The pieces that can be seen. */
export const sentencesOf = (pieces: readonly string[]): readonly string[] =>
  pieces.at(-1) === '' ? pieces.slice(0, -1) : pieces

export interface FilmChoice {
  avatar: VmsAvatar
  speaker: VmsSpeaker
  music: VmsMusic
  /** Addresses, one a piece; missing where nothing fits. */
  backgrounds: readonly (string | undefined)[]
}

/** Where a picture stands behind the words: counted without the marks between them. */
function placeBackgrounds(pieces: readonly string[], backgrounds: FilmChoice['backgrounds']) {
  let wb = 0
  return pieces.map((piece, index) => {
    const from = wb
    wb += piece.length
    return { value: backgrounds[index], wb: from, we: wb, type: 'background_image' }
  })
}

/** The changed film as the text of an answer. */
export function writeEditedFilm(pieces: readonly string[], choice: FilmChoice): string {
  const [bgi] = choice.backgrounds
  const startProps = {
    ava: String(choice.avatar.oldId),
    vcn: choice.speaker.vcn,
    bgm: choice.music.audioUrl,
    bgi,
    editMode: true,
    thumbnail: bgi,
  }
  const block = { startProps, bgiProps: placeBackgrounds(pieces, choice.backgrounds), content: pieces.join(END) }
  return `\`\`\`multi_video_edited\n${JSON.stringify(block)}\n\`\`\``
}
