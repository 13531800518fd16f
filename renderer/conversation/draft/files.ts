/** Files that go with the question. The service binds each to its conversation as it arrives. */
import { getDefaultStore } from 'jotai'
import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import type { Id } from '../../../shared/service/endpoint'
import { currentChatId, useBotStore } from '../../conversationList'
import { isCancelled, RequestCancelled } from '../../shell/api'
import { tellFailure } from '../../shell/tellFailure'
import {
  batchBindFile,
  cancelFile,
  chatTypeAtom,
  deleteUploadFile,
  dropFromUploadWindow,
  type FileFacts,
  FileQueue,
  findUploadConversation,
  idsOf,
  type ListedFile,
  recordOf,
  statusOf,
  type UploadType,
} from '../../uploads'

const { get, sub } = getDefaultStore()

/** Agents that talk about files alone. */
const fileChannels = new Set(['contract', 'research', 'docBot', 'dataAnalysis'])

export class DraftFiles extends FileQueue {
  /** @param place the conversation of the draft; an empty id: a new one, which the first file creates */
  constructor(private readonly place: { readonly chatId: Id }) {
    super({ atOnce: 1, outlivesPage: true })
  }

  /** What waits for the next question already, as far as the service or the page before this one knows. */
  restore(records: readonly UploadFileRecord[], type: UploadType = 'AllFiles'): void {
    this.put(
      records.map((stored) => {
        const isDone = (statusOf(stored) ?? FILE_STATUS.SUCCESS) === FILE_STATUS.SUCCESS
        return { name: stored.fileName, stored, status: isDone ? 'ready' : 'waiting', about: { type } }
      }),
    )
  }

  /** Tables, which are bound with their question: the service doesn't know yet whose they are. */
  get unbound(): UploadFileRecord[] {
    return this.files
      .getState()
      .filter(({ status, about }) => status === 'ready' && about?.type === 'DataAnalysis')
      .map(recordOf)
  }

  /** Files that the service has got elsewhere. @param former the conversation that they leave */
  attach(records: readonly UploadFileRecord[], former?: Id): void {
    if (records.length === 0) return
    // without the key of their upload: under that one the personal space goes on to know them
    const files = records.map((record): UploadFileRecord => ({ ...record, fileUid: '' }))
    const about: FileFacts = { type: 'AllFiles', settle: once(() => this.bind(files, former)) }
    this.goOnWith(this.put(files.map((stored) => ({ name: stored.fileName, stored, about }))))
  }

  /** Takes over what waited in another conversation. */
  carry(files: readonly ListedFile[], former: Id): void {
    const isBound = ({ status, stored }: ListedFile): boolean =>
      status !== 'failed' && Boolean(stored?.linkId || stored?.fileId)
    const settle = once(() => this.findConversation())
    this.put(
      files
        .filter((item) => !isBound(item))
        .map((item) => ({
          ...item,
          status: item.status === 'uploading' ? 'waiting' : item.status,
          about: item.about && { ...item.about, settle },
        })),
    )
    this.attach(files.filter(isBound).map(recordOf), former)
  }

  /** Takes a file out of the question, and out of the service. @param isAsked the conversation has questions already */
  discard(id: string, isAsked: boolean): void {
    const item = this.find(id)
    if (!item) return
    this.remove(id)
    const record = recordOf(item)
    if (item.file) dropFromUploadWindow([record])
    this.forget(record)?.catch((error: unknown) => {
      if (!isCancelled(error)) console.warn('The service keeps the removed file', error)
    })
    if (this.files.getState().length > 0) return
    const isKept = isAsked || fileChannels.has(useBotStore.getState().botDetailInfo?.channel ?? '')
    chatTypeAtom.setIn(this.place.chatId, ({ initType }) =>
      isKept ? { initType, type: initType } : { initType: null, type: null },
    )
  }

  override retry(id: string): void {
    this.change(id, (item) => {
      const { about, file, stored } = item
      const settle = once(() => (file || !stored ? this.findConversation() : this.bind([stored])))
      return { ...item, stored: file ? undefined : stored, about: { type: 'AllFiles', ...about, settle } }
    })
    super.retry(id)
  }

  protected override begin(files: readonly File[], facts: FileFacts): ListedFile[] {
    const added = super.begin(files, { ...facts, settle: once(() => this.findConversation()) })
    this.goOnWith(added)
    return added
  }

  /** The question is about files of this kind. */
  private goOnWith(added: readonly ListedFile[]): void {
    const type = added.map((item) => recordOf(item).businessType).find((one) => one !== undefined)
    if (type !== undefined) chatTypeAtom.setIn(this.place.chatId, ({ initType }) => ({ initType, type }))
  }

  /**
   * The conversation of the draft. A new one is created when the user is there.
   * @param isWanted by then; it is as long as files wait for it
   */
  async findConversation(isWanted = (): boolean => this.files.getState().length > 0): Promise<Id> {
    while (!this.place.chatId) {
      await whenNewIsOpen()
      if (!isWanted()) throw new RequestCancelled('Nothing waits for the conversation any more')
      try {
        return await findUploadConversation()
      } catch (error) {
        if (!isCancelled(error)) throw error
      }
    }
    return this.place.chatId
  }

  private async bind(files: readonly UploadFileRecord[], former?: Id): Promise<Id> {
    const chatId = await this.findConversation()
    const businessType = files.find((file) => file.businessType !== undefined)?.businessType
    try {
      await batchBindFile({ chatId, businessType, ...idsOf(files) })
    } catch (error) {
      tellFailure(error, '文件没能添加，请重试')
      throw error
    }
    if (former) {
      Promise.all(files.map((file) => deleteUploadFile({ chatId: former, ...idOf(file) }))).catch((error: unknown) =>
        console.warn('The former conversation keeps the files, too', error),
      )
    }
    return chatId
  }

  /** The service forgets what it has got of the file. */
  private forget(file: UploadFileRecord): Promise<unknown> | undefined {
    const { fileUid, uuid, fileBusinessKey } = file
    const { chatId } = this.place
    const id = idOf(file)
    if (statusOf(file) === FILE_STATUS.SUCCESS) return id && deleteUploadFile({ chatId, ...id })
    if (statusOf(file) !== FILE_STATUS.UPLOAD) return undefined
    return cancelFile({ chatId, ...(id ?? { fileBusinessKey: uuid || fileBusinessKey || fileUid }) })
  }
}

const idOf = ({ linkId, fileId }: UploadFileRecord): { linkId: Id } | { fileId: Id } | undefined =>
  linkId ? { linkId } : fileId ? { fileId } : undefined

/** For files that are added together. */
function once<T>(begin: () => Promise<T>): () => Promise<T> {
  let begun: Promise<T> | undefined
  return () => (begun ??= begin())
}

const whenNewIsOpen = (): Promise<void> =>
  new Promise((resolve) => {
    if (get(currentChatId) === '') return resolve()
    const end = sub(currentChatId, () => {
      if (get(currentChatId) !== '') return
      end()
      resolve()
    })
  })
