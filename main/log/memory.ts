import { logger } from './logger'

const megabytes = (bytes: number): string => `${(bytes / 1_048_576).toFixed(2)} MB`

export function logMemoryUsage(context: string): void {
  const { rss, heapTotal, heapUsed, external, arrayBuffers } = process.memoryUsage()
  logger.info(`[内存监控] ${context}`, {
    context,
    rss: megabytes(rss),
    heapTotal: megabytes(heapTotal),
    heapUsed: megabytes(heapUsed),
    external: megabytes(external),
    arrayBuffers: megabytes(arrayBuffers),
  })
}
