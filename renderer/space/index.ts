export { usePersonalSpace } from './personalSpace'
export { openReaderWithFiles } from './reading/openReader'
export { ReaderFiles } from './reading/ReaderFiles'
export { ReadingHistoryList } from './reading/ReadingHistoryList'
