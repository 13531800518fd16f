/** Kinds of an answer's reference sources, as the service names them. */
export const SearchTags = {
  RAG_VIDEO: 'video_subtitles',
  RAG_AUDIO: 'audio',
  RAG_DOC: 'text',
  SEARCH_SOURCE: 'searchSource',
  RAG_IMAGE: 'image',
} as const
