import type { Editor } from '@tiptap/core'
import { editorMessage } from '../../service/editorMessage'
import { isPictureAddress } from '../formats/addresses'
import { contextOf } from '../instanceContext'
import type { DocumentUploads } from './DocumentUploads'
import { ON_WAY } from './fileOnWay'

const WRITTEN = /(<img\s(?:[^>]*?\s)?)src=(["']?)data:image\/(png|jpe?g|gif|webp);base64,([a-z\d+/=]+)/gi
/** Characters. Shorter addresses are icons, or stand for pictures that load later: they stay in the text. */
const SHORT = 4000

/** For whoever only wants to know which pictures there are. */
export const withoutBytes = (html: string): string => html.replace(WRITTEN, '$1src=$2data:image/,')

/** The pictures in the HTML that is being pasted or dropped. */
export class PastedPictures {
  private missing = 0

  constructor(
    private readonly editor: Editor,
    private readonly uploads: DocumentUploads,
  ) {}

  /** Left in the text, their bytes would go along with each save and with each text that is kept. */
  take(html: string): string {
    this.missing = 0
    if (!/<img\s|data-on-way/i.test(html)) return html
    const { services, chatId } = contextOf(this.editor).get()
    // before it is read: for some megabytes the browser takes half a second
    const short = html.replace(WRITTEN, (all, start: string, quote: string, type: string, bytes: string) => {
      // where nothing can be stored, they stay what they are
      const file =
        services && chatId && bytes.length >= SHORT && fileOf(type.toLowerCase().replace('jpg', 'jpeg'), bytes)
      return file ? `${start}${ON_WAY}=${quote}${this.uploads.expect(file)}` : all
    })
    const template = document.createElement('template')
    template.innerHTML = short
    for (const picture of template.content.querySelectorAll(`img, [${ON_WAY}]`)) {
      const [address, id] = [picture.getAttribute('src'), picture.getAttribute(ON_WAY)]
      // one that was copied elsewhere before it had arrived there is as good as none
      if (id === null ? address !== null && !isPictureAddress(address) : !this.uploads.find(id)) this.missing++
    }
    return short
  }

  /** @param others how many came as files */
  tellMissing(others = 0): void {
    const count = this.missing - others
    this.missing = 0
    if (count > 0)
      editorMessage.warning({
        content: `${count} 张图片没能一起粘贴过来，可以逐张复制`,
        key: 'pastedPictures',
        duration: 8,
      })
  }
}

function fileOf(type: string, bytes: string): File | undefined {
  try {
    return new File([Uint8Array.fromBase64(bytes)], `图片.${type}`, { type: `image/${type}` })
  } catch {
    return undefined // it only looked like one, and stays in the text
  }
}
