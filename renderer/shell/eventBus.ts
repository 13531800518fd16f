/** Messages between components of one page that don't know each other. Other windows don't hear them. */
interface PageEvents {
  /** Runs a capability of the composer. */
  handleOperationClick: [operation: { buttonsName: string; text?: string; force?: boolean }]
  /** Begins a new topic in the open conversation, with an empty composer but for the text. */
  triggerNewDialog: []
  /** The writing editor gives way to a question about files. */
  closeAIEditor: []
  'work-files': [files: File[]]
  'drag-upload-image-for-math': [picture: File]
  /** Every reader of answers falls silent. */
  stopAudio: []
}

type Handler<K extends keyof PageEvents> = (...values: PageEvents[K]) => void

/** Lists are replaced, never changed: an emit calls those that were registered when it began. */
const handlers = new Map<keyof PageEvents, unknown[]>()

export const eventBus = {
  /** The returned function ends the subscription. */
  on<K extends keyof PageEvents>(name: K, handler: Handler<K>): () => void {
    handlers.set(name, [...(handlers.get(name) ?? []), handler])
    return () => eventBus.off(name, handler)
  },
  off<K extends keyof PageEvents>(name: K, handler: Handler<K>): void {
    handlers.set(name, handlers.get(name)?.filter((one) => one !== handler) ?? [])
  },
  emit<K extends keyof PageEvents>(name: K, ...values: PageEvents[K]): void {
    for (const handler of handlers.get(name) ?? []) {
      try {
        ;(handler as Handler<K>)(...values)
      } catch (error) {
        // one broken listener must not silence the others
        reportError(error)
      }
    }
  },
}
