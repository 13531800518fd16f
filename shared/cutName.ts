const NAME_LENGTH = 30
const characters = new Intl.Segmenter('zh')

/** The beginning of a question as the name of its conversation: whole characters, also those of several code points. */
export function cutName(question: string, length = NAME_LENGTH): string {
  let name = ''
  for (const { segment } of characters.segment(question.trim())) {
    if (name.length + segment.length > length) break
    name += segment
  }
  return name
}
