import type { WebContents } from '../contents/webContents'
import { Following } from './following'
import type { ViewerMessage } from './messages'

/** File inputs of pages: the person chooses the files in the viewer. */
export class FileChoice {
  private open: { contents: WebContents; input: number } | undefined

  constructor(private readonly send: (message: ViewerMessage) => void) {}

  readonly pages = new Following((contents) => {
    const { page } = contents
    const stopListening = contents.listenToPage({
      'Page.fileChooserOpened': ({ backendNodeId, mode }) => {
        if (backendNodeId !== undefined) void this.ask(contents, backendNodeId, mode === 'selectMultiple')
      },
    })
    page.tell('Page.setInterceptFileChooserDialog', { enabled: true })
    return () => {
      stopListening()
      if (!contents.isDestroyed()) page.tell('Page.setInterceptFileChooserDialog', { enabled: false })
    }
  })

  choose(files: string[]): void {
    if (this.open && files.length > 0)
      this.open.contents.page.tell('DOM.setFileInputFiles', { files, backendNodeId: this.open.input })
    this.open = undefined
  }

  private async ask(contents: WebContents, input: number, multiple: boolean): Promise<void> {
    this.open = { contents, input }
    const { node } = await contents.page.send('DOM.describeNode', { backendNodeId: input })
    // names and values follow each other
    const { attributes = [] } = node
    const place = attributes.indexOf('accept')
    this.send({ type: 'choose-files', multiple, accept: place < 0 ? '' : (attributes[place + 1] ?? '') })
  }
}
