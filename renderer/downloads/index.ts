export { DownloadHistory } from './DownloadHistory'
