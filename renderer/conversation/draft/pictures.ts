/** Pictures that the assistant is to look at. Unlike files they go along by their addresses alone. */
import { useBotStore } from '../../conversationList'
import { popups } from '../../shell/popups'
import { type FileRules, judge, type QueuedFile, resolutionRefusalOf, storePicture, UploadQueue } from '../../uploads'
import type { Pictures } from '../asking/question'

const rules: FileRules = {
  kinds: [{ accept: ['jpg', 'png', 'jpeg'], size: 20, tooLarge: '文件大小超过限制' }],
  wrongKind: '不支持该格式文件',
}

/** Of one question. Agents for mathematics look at one. */
export const pictureLimit = (): number => (useBotStore.getState().botDetailInfo?.channel === 'o1Math' ? 1 : 4)

export class PictureQueue extends UploadQueue {
  constructor() {
    super({ outlivesPage: true, store: ({ file }) => storePicture(file!) })
  }

  /** True, with a word to the user: the question has all that it can take. */
  refuseMore(): boolean {
    const limit = pictureLimit()
    const isFull = this.files.getState().length >= limit
    if (isFull) void popups.message.error(`最多上传${limit}张图片`)
    return isFull
  }

  /** Pictures that the user chose. True once at least one of them has arrived. */
  async pick(files: readonly File[]): Promise<boolean> {
    const limit = pictureLimit()
    if (files.length > limit) {
      void popups.message.info('选择数量已达上限')
      return false
    }
    const { taken, refusals } = judge(files, rules)
    if (taken.length + this.files.getState().length > limit) refusals.push(`最多上传${limit}张图片`)
    for (const refusal of refusals) void popups.message.error(refusal)
    if (taken.length + this.files.getState().length > limit) return false
    const unfit = await Promise.all(taken.map(resolutionRefusalOf))
    for (const refusal of new Set(unfit)) if (refusal) void popups.message.warning(refusal)
    const added = this.add(taken.filter((_file, index) => !unfit[index]))
    return this.hasArrived(new Set(added.map(({ id }) => id)))
  }

  /** As a question takes them along. */
  get asPictures(): Pictures {
    const fileList = this.files
      .getState()
      .flatMap(({ name, status, stored }) => (status === 'ready' && stored ? { fileName: name, fileUrl: stored } : []))
    return fileList.length > 0 ? { fileUrl: fileList.map(({ fileUrl }) => fileUrl).join(), fileList } : {}
  }

  /** Of another draft. What was on its way there begins anew. */
  receive(pictures: readonly QueuedFile[]): void {
    this.put(pictures.map((one) => (one.status === 'uploading' ? { ...one, status: 'waiting' } : one)))
  }

  private hasArrived(ids: ReadonlySet<string>): Promise<boolean> {
    return new Promise((resolve) => {
      const judgeThem = (): void => {
        const own = this.files.getState().filter(({ id }) => ids.has(id))
        if (own.some(({ status }) => status === 'waiting' || status === 'uploading')) return
        end()
        resolve(own.some(({ status }) => status === 'ready'))
      }
      const end = this.files.subscribe(judgeThem)
      judgeThem()
    })
  }
}
