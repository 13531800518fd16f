import { DOMSerializer, Fragment, type Schema } from '@tiptap/pm/model'
import { createStore } from 'zustand/vanilla'
import type { ArticleRecord, EditorApiResponse, VersionItem, VersionService } from '../../records'
import { isFileId } from '../../service/VersionApiService'
import { markdownToHtml } from '../formats'
import { htmlBlocks, isOwnHtml } from '../writing/readBlocks'
import { cleanVersion } from './cleanVersion'
import { computeHtmlDiff } from './computeHtmlDiff'

export interface HistoryState {
  phase: 'loading' | 'comparing' | 'shown' | 'failed'
  /** Newest first. */
  versions: readonly VersionItem[]
  selected?: VersionItem
  /** The selected version. */
  record?: ArticleRecord
  /** Its text, with what it changed. */
  text?: DocumentFragment
  error?: string
}

/** The versions of one document, and what each of them changed. */
export class VersionHistory {
  readonly store = createStore<HistoryState>(() => ({ phase: 'loading', versions: [] }))
  /** Versions never change. */
  private readonly records = new Map<number, Promise<ArticleRecord>>()

  constructor(
    readonly fileId: string,
    private readonly service: VersionService,
    private readonly schema: Schema,
  ) {}

  /** Loads the list and shows the current version. */
  async load(): Promise<void> {
    this.store.setState({ phase: 'loading', error: undefined })
    try {
      if (!this.fileId) throw new Refusal('文件ID不能为空')
      if (!isFileId(this.fileId)) throw new Refusal(`文件ID格式无效: ${this.fileId}`)
      const { versions = [] } = await dataOf(this.service.getVersionHistory(this.fileId), '获取版本列表失败')
      this.store.setState({ phase: 'shown', versions })
      const current = versions.find(({ isCurrent }) => isCurrent) ?? versions[0]
      if (current) await this.select(current)
    } catch (error) {
      this.store.setState({ phase: 'failed', error: reasonOf(error) })
    }
  }

  async select(item: VersionItem): Promise<void> {
    const { store } = this
    const isSelected = (): boolean => store.getState().selected === item
    store.setState({ phase: 'loading', selected: item, record: undefined, text: undefined, error: undefined })
    const { versions } = store.getState()
    const previous = versions[versions.indexOf(item) + 1]
    try {
      const [record, before] = await Promise.all([
        this.read(item),
        // without it the version is shown unmarked
        previous && this.read(previous).catch(() => undefined),
      ])
      if (!isSelected()) return
      store.setState({ phase: 'comparing', record })
      await new Promise((resolve) => setTimeout(resolve)) // two very different texts take up to a second
      if (isSelected()) store.setState({ phase: 'shown', text: compare(before, record, this.schema) })
    } catch (error) {
      if (isSelected()) store.setState({ phase: 'failed', error: reasonOf(error) })
    }
  }

  private read({ version }: VersionItem): Promise<ArticleRecord> {
    const record =
      this.records.get(version) ??
      dataOf(this.service.getArticleByVersion(this.fileId, version), '获取版本内容失败').catch((error: unknown) => {
        this.records.delete(version)
        throw error
      })
    this.records.set(version, record)
    return record
  }
}

/** Both are taken in the same form: the service's Markdown tells less than its HTML. */
function compare(before: ArticleRecord | undefined, after: ArticleRecord, schema: Schema): DocumentFragment {
  const isRich = Boolean(after.richContent && (!before || before.richContent))
  const htmlOf = ({ richContent, content }: ArticleRecord): string =>
    (isRich && richContent) || markdownToHtml(content, { breaks: true, speaksOfTags: true })
  if (!before) return cleanVersion(htmlOf(after))
  const [old, now] = [htmlOf(before), htmlOf(after)]
  return isRich && isOwnHtml(old) !== isOwnHtml(now)
    ? computeHtmlDiff(toOwnHtml(old, schema), toOwnHtml(now, schema))
    : computeHtmlDiff(old, now, { showsModified: !isRich })
}

/** Others write the same blocks in another way, and beside the editor's each would count as changed. */
function toOwnHtml(html: string, schema: Schema): string {
  if (isOwnHtml(html)) return html
  const page = document.implementation.createHTMLDocument() // in it pictures don't load
  const writer = DOMSerializer.fromSchema(schema)
  for (const blocks of htmlBlocks(schema, html))
    writer.serializeFragment(Fragment.from(blocks), { document: page }, page.body)
  return page.body.innerHTML
}

/** The service has said why. */
class Refusal extends Error {}

async function dataOf<Data>(answer: Promise<EditorApiResponse<Data>>, fallback: string): Promise<Data> {
  const { code, message, data } = await answer
  if (code !== 200 || !data) throw new Refusal(message || fallback)
  return data
}

const reasonOf = (error: unknown): string => (error instanceof Refusal ? error.message : '未知错误')
