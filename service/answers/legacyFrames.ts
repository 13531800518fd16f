/** What an event of an answer is in the older protocol: pieces of the text in Base64, then marks. */
export function legacyFrames(event: string, data: Record<string, unknown>, sid: string): string[] {
  if (event === 'message') {
    const { content } = data.message as { content: string }
    return [Buffer.from(content).toString('base64')]
  }
  if (event === 'error') return ['[error]', JSON.stringify({ key: 500, descr: data.message }), '<end>']
  return event === 'done' || event === 'cancelled' ? ['<end>', `${sid}<sid>`] : []
}
