/*
 * Keeps the editor's documents with their versions. keepArticle stores a new one, findArticle
 * gives it back to its owner, and the other functions work on the article found without checking
 * the owner again, so callers have to go through findArticle first. Versions count from 1 in the
 * order of the array and the last is the current one; saving appends and leaves the earlier ones
 * as they are.
 */
import { randomBytes, randomUUID } from 'node:crypto'
import type { ArticleRecord, ArticleToSave, SavedArticle, VersionItem } from '../../shared/service/editor'
import type { Account } from '../account/accounts'
import { asLocalTime } from '../conversations/localTime'
import type { Turn } from '../conversations/store'
import { Refusal } from '../http/refusal'
import { keptMap } from '../keeping/kept'

export type ArticleText = Omit<ArticleToSave, 'fileId'>

export interface StoredVersion extends ArticleText {
  at: number
}

export interface Article {
  fileId: string
  /** Oldest first. */
  versions: StoredVersion[]
  /** The answer that it was made from. */
  turn?: Turn
  /** Given when it is first saved. */
  label?: Required<Pick<SavedArticle, 'produceId' | 'propagateId'>>
}

/**
 * The owner is kept beside the article but is not part of the Article type that callers see.
 */
const articles = keptMap<string, Article & { owner: string }>('articles')

/**
 * Needs at least one version: with an empty list, reading and saving are refused. The list is kept
 * as given, not copied.
 */
export function keepArticle(account: Account, versions: StoredVersion[], turn?: Turn): Article {
  const article = { fileId: randomBytes(12).toString('hex'), owner: account.id, versions, turn }
  articles.set(article.fileId, article)
  return article
}

export function findArticle(account: Account, fileId: string): Article {
  // Ids are made in lower-case hex, so one written in capitals is still found.
  const found = articles.get(fileId.toLowerCase())
  // A missing article and one of another account get the same refusal.
  if (found?.owner !== account.id) throw new Refusal('文档不存在或已被删除')
  return found
}

const isSame = (one: ArticleText, other: ArticleText) =>
  one.title === other.title && one.content === other.content && one.richContent === other.richContent

/** Only a text that differs makes a new version. */
export function saveArticle(article: Article, { title, content, richContent }: ArticleText): SavedArticle {
  // An empty richContent is left out, so it counts as equal to a version that has none.
  const text = { title, content, ...(richContent && { richContent }) }
  // Compared with the current version alone: saving A, then B, then A again makes three versions.
  if (!isSame(currentOf(article), text)) article.versions.push({ ...text, at: Date.now() })
  // Made at the first save and kept from then on, even if that save changed no text.
  article.label ??= { produceId: randomUUID(), propagateId: randomUUID() }
  // The answer takes the latest title but keeps the time of the first version.
  if (article.turn) article.turn.document = { title, createTime: asLocalTime(firstOf(article).at) }
  return savedFields(article)
}

function versionOf({ versions }: Article, number: number): StoredVersion {
  // Number 1 is index 0. Zero, a number past the end and NaN all find nothing and are refused.
  const found = versions[number - 1]
  if (!found) throw new Refusal('没有这个版本')
  return found
}

const firstOf = (article: Article) => versionOf(article, 1)
export const currentOf = (article: Article) => versionOf(article, article.versions.length)

/**
 * Before the first save there is no label, and spreading undefined adds no fields.
 */
const savedFields = (article: Article): SavedArticle => ({
  ...article.label,
  createdAt: new Date(firstOf(article).at).toISOString(),
  uploadTime: new Date(currentOf(article).at).toISOString(),
})

/** The article as it is, or as one of its versions was. */
export function readArticle(article: Article, version = article.versions.length): ArticleRecord {
  const { at, ...text } = versionOf(article, version)
  // The order matters: savedFields brings the upload time of the current version, and the later
  // field replaces it with that of the version read. createdAt stays that of version 1.
  return { ...savedFields(article), ...text, uploadTime: new Date(at).toISOString(), version }
}

/** Newest first. */
export const listVersions = ({ versions }: Article): VersionItem[] =>
  versions
    .map(({ title, at }, index) => ({
      version: index + 1,
      isCurrent: index === versions.length - 1,
      uploadTime: new Date(at).toISOString(),
      title,
    }))
    .toReversed()
