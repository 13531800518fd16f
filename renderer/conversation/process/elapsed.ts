/** "共用时 1 分 6 秒", begun seconds counted whole. */
export function formatElapsedChinese(milliseconds: unknown): string {
  if (typeof milliseconds !== 'number' || !Number.isFinite(milliseconds) || milliseconds < 0) return '共用时未知'
  // Rounding up comes before the split, so 65,200 ms becomes 66 seconds and then 1 分 6 秒, and
  // 59,500 ms becomes 1 分 0 秒 instead of 60 秒.
  const seconds = Math.ceil(milliseconds / 1000)
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60)]
  const parts = [hours > 0 && `${hours} 小时`, minutes > 0 && `${minutes} 分`, `${seconds % 60} 秒`]
  return ['共用时', ...parts.filter(Boolean)].join(' ')
}
