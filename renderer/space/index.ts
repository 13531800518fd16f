export { askAboutHandedFiles } from './files/askAboutFiles'
export { usePersonalSpace } from './personalSpace'
export { openReaderWithFiles } from './reading/openReader'
export { ReaderFiles } from './reading/ReaderFiles'
