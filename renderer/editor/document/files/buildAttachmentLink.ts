import type { AttachmentUploadResult } from '../../records'

/** The address says what the file is, so that the assistant can be given it later. */
export function buildAttachmentLink(data: AttachmentUploadResult | null | undefined, fallback: string): string {
  if (!data?.url) return fallback
  const query = new URLSearchParams()
  for (const name of ['fileId', 'contentType', 'fileName'] as const) if (data[name]) query.set(name, data[name])
  if (typeof data.parseStatus === 'number') query.set('parseStatus', String(data.parseStatus))
  return query.size > 0 ? `${data.url}?${query}` : data.url
}
