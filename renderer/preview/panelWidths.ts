/** Percent of the layout that the tool panel may take. */
export const TOOL_PANEL = { least: 30, most: 70, initial: 46, step: 2 }

export const clampToolWidth = (percent: number): number =>
  Math.min(TOOL_PANEL.most, Math.max(TOOL_PANEL.least, percent))

/** Pixels of the file preview: the conversation keeps at least 360, or half of a narrow layout. */
export function filePreviewWidth(layoutWidth: number, expandedTo: number | null): number {
  if (expandedTo !== null) return expandedTo
  return Math.min(460, layoutWidth < 820 ? layoutWidth / 2 : layoutWidth - 360)
}

/** CSS pixels in which a conversation and a panel beside it can both be read. */
export const LEAST_BESIDE = 720
