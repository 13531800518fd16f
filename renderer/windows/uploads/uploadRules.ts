/*
 * Derives from an upload record how fast it is sent, which phase it is in and what its row says.
 * `nextSample` carries a measurement from one look to the next, and its speed is handed to
 * `stateText`.
 */
import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import { formatBytes, parseFileSizeToBytes } from '../../shell/utilities'

export interface UploadSpeedSample {
  time: number
  bytes: number
  /** Bytes a second. */
  speed: number
}

/** In milliseconds. Shorter stretches give jumping figures. */
const SHORTEST = 500

const uploadedBytes = ({ fileSize, progress }: UploadFileRecord): number => parseFileSizeToBytes(fileSize) * progress

/** How fast a file was sent since the last sample. */
export function nextSample(last: UploadSpeedSample | undefined, file: UploadFileRecord, now: number) {
  const bytes = uploadedBytes(file)
  // A first look, or fewer bytes than before, has nothing to be compared with, so measuring starts
  // over.
  if (!last || bytes < last.bytes) return { time: now, bytes, speed: 0 }
  // Returning `last` itself keeps its time, so short stretches add up: with looks at 0, 300 and
  // 600 ms, the third is measured over the full 600 ms.
  if (now - last.time < SHORTEST || bytes === last.bytes) return last
  return { time: now, bytes, speed: ((bytes - last.bytes) / (now - last.time)) * 1000 }
}

/** The service has it, and works on it. */
export const isProcessed = ({ uploadStatus, fileId, linkId }: UploadFileRecord): boolean =>
  uploadStatus === FILE_STATUS.UPLOAD && Boolean(fileId || linkId)

/**
 * Both ends are excluded: a file at progress 1 that has no id yet already reads '解析中...'.
 */
export const isBeingSent = (file: UploadFileRecord): boolean =>
  file.uploadStatus === FILE_STATUS.UPLOAD && !isProcessed(file) && file.progress > 0 && file.progress < 1

export function stateText(file: UploadFileRecord, speed = 0): string {
  if (isBeingSent(file)) {
    const amount = `${formatBytes(uploadedBytes(file))}，共${file.fileSize}，上传中`
    // Less than one byte a second, as in a first sample, shows the amount alone.
    return speed >= 1 ? `${formatBytes(speed)}/s-${amount}` : amount
  }
  switch (file.uploadStatus) {
    case FILE_STATUS.UPLOAD:
      return '解析中...'
    case FILE_STATUS.SUCCESS:
      return '解析完成'
    case FILE_STATUS.FAIL:
      return file.errorMsg || '文档解析错误'
    default:
      return '等待上传'
  }
}
