/*
 * Describes the calls that read, search and change collected notes, plus one that detects a text's
 * language. Each entry holds just method, path and encoding; the request and answer shapes exist
 * only for the compiler. Removal and detection travel as URL-encoded forms, the other POST bodies
 * as JSON.
 */
import { endpoint, type Id } from './endpoint'

export interface CollectionNote {
  id: Id
  title: string
  /** Its summary. */
  description: string
  content: string
  /** "YYYY-MM-DD HH:MM:SS" */
  updateTime: string
}

/**
 * `path('list')` gives "zidezeze/u/collection-note/list"; language detection lies outside this
 * prefix.
 */
const path = (name: string) => `zidezeze/u/collection-note/${name}`

export const notes = {
  list: endpoint<{ query: { pageNo: number; pageSize: number }; answer: CollectionNote[] }>('GET', path('list')),
  search: endpoint<{ query: { keyword: string }; answer: CollectionNote[] }>('GET', path('search')),
  /** From an answer; the service makes title and summary. */
  create: endpoint<{ body: { content: string }; answer: CollectionNote }>('POST', path('create')),
  createByHand: endpoint<{ body: { content: string; title: string; description: string }; answer: CollectionNote }>(
    'POST',
    path('user-create'),
  ),
  /** One field at a time. */
  update: endpoint<{
    /**
     * `Partial` also admits several fields or none, so the caller must keep to one.
     */
    body: { noteId: Id } & Partial<Pick<CollectionNote, 'title' | 'description' | 'content'>>
    answer: CollectionNote
  }>('POST', path('update')),
  remove: endpoint<{ body: { noteId: Id } }>('POST', path('delete'), 'form'),
  detectLanguage: endpoint<{ body: { text: string }; answer: { language: string } }>(
    'POST',
    'zidezeze/api/detect',
    'form',
  ),
}
