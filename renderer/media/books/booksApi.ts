import { stories } from '../../../shared/service/agents'
import type { BodyOf, Id } from '../../../shared/service/endpoint'
import { call } from '../../shell/api/call'

/** Answers the new book's id. */
export const saveStoryBook = (body: BodyOf<typeof stories.saveBook>) => call(stories.saveBook, { body })

/** An answer that is no list counts as none. */
const listIn = <Item>(answer: Item[] | undefined): Item[] | undefined => (Array.isArray(answer) ? answer : undefined)

export const listStoryBooks = async () => listIn(await call(stories.books))

/** The pages of a book. */
export const getStoryBook = async (bookId: Id) => listIn(await call(stories.book, { query: { bookId } }))

export const updateStoryBook = (bookId: Id, name: string) => call(stories.renameBook, { body: { bookId, name } })

export const deleteStoryBook = (bookId: Id) => call(stories.removeBook, { body: { bookId } })

export const getStoryKey = (bookId: Id) => call(stories.shareKey, { query: { bookId } })
