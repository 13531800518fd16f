/** Ground, ink and accent of each template. */
const COLOURS = [
  ['#f4f6fb', '#1d2a4d', '#3d6be0'],
  ['#fff7ee', '#4a2c17', '#e0762f'],
  ['#eef7f1', '#173f2c', '#2f9e62'],
  ['#1e2233', '#f3f4fa', '#8f9bff'],
  ['#fdf0f3', '#4d1a2a', '#d44a72'],
  ['#f2f0fb', '#2c2354', '#7a5be0'],
  ['#102a2e', '#e9f7f6', '#3fc1b0'],
  ['#fffbe8', '#433a12', '#c99a1a'],
  ['#eef6fa', '#12384a', '#2b95bf'],
  ['#2b1d1a', '#fbf1ea', '#f08a5d'],
  ['#f5f5f3', '#2a2a28', '#6b6b66'],
  ['#eaf0e4', '#2e3a1f', '#7c9a3d'],
] as const
/**
 * Ids follow the order of the table: its twelve rows are 201 to 212. A row put in anywhere but at
 * the end would give the ids after it other colours.
 */
const FIRST = 201

export const templateIds = COLOURS.map((_colours, index) => FIRST + index)

/**
 * Takes a number or text: 203 and "203" both give index 2. Whatever matches no row, such as an
 * empty or unknown id, gets the third row, so callers always have three colours to draw with.
 */
export const coloursOf = (template: unknown) => COLOURS[Number(template) - FIRST] ?? COLOURS[2]

/** The same cover in the colours of the template. */
export function drawTemplate(template: unknown): string {
  const [ground, ink, accent] = coloursOf(template)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180" width="320" height="180"><path fill="${ground}" d="M0 0h320v180H0z"/><circle cx="262" cy="48" r="64" fill="${accent}" opacity=".22"/><circle cx="292" cy="112" r="34" fill="${accent}" opacity=".5"/><path fill="${accent}" d="M28 58h34v5H28z"/><path fill="${ink}" d="M28 76h150v15H28z"/><path fill="${ink}" opacity=".55" d="M28 103h104v7H28zM28 140h54v6H28z"/></svg>`
}
