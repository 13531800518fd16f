/** How far a block or a list's item is indented, of the editor or as JSON. */
export const indentLevel = ({ attrs }: { attrs?: Readonly<Record<string, unknown>> }): number =>
  Number(attrs?.indent) || 0
