/** Both parts are HTML. What other programs have kept may be an answer alone. */
export function splitFavorite(text: string): { question?: string; answer: string } {
  const [, question, answer] = /^问：([^]*?)\n\n答：([^]*)$/.exec(text) ?? []
  return answer === undefined ? { answer: text } : { question, answer }
}
