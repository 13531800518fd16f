import type { WebContents } from '../contents/webContents'
import { Following, sharedSwitch } from './following'
import type { ViewerMessage } from './messages'

const interceptChoosers = sharedSwitch((contents, enabled) =>
  contents.page.tell('Page.setInterceptFileChooserDialog', { enabled }),
)

/** File inputs of pages: the person chooses the files in the viewer. */
export class FileChoice {
  /** By number: while the person chooses for one page, another may ask, and must not get those files. */
  private readonly open = new Map<number, { contents: WebContents; input: number }>()
  private lastId = 0

  constructor(private readonly send: (message: ViewerMessage) => void) {}

  readonly pages = new Following((contents) => {
    const stopListening = contents.listenToPage({
      'Page.fileChooserOpened': ({ backendNodeId, mode }) => {
        if (backendNodeId !== undefined) void this.ask(contents, backendNodeId, mode === 'selectMultiple')
      },
    })
    const letGo = interceptChoosers(contents)
    return () => {
      stopListening()
      letGo()
    }
  })

  choose(id: number, files: string[]): void {
    const asked = this.open.get(id)
    this.open.delete(id)
    if (asked && files.length > 0)
      asked.contents.page.tell('DOM.setFileInputFiles', { files, backendNodeId: asked.input })
  }

  private async ask(contents: WebContents, input: number, multiple: boolean): Promise<void> {
    const id = ++this.lastId
    this.open.set(id, { contents, input })
    const { node } = await contents.page.send('DOM.describeNode', { backendNodeId: input })
    // names and values follow each other
    const { attributes = [] } = node
    const place = attributes.indexOf('accept')
    this.send({ type: 'choose-files', id, multiple, accept: place < 0 ? '' : (attributes[place + 1] ?? '') })
  }
}
