/** Pictures of the cards that stand there before the service has sent its own. */

const svg = (content: string): string =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32">${content}</svg>`)}`

/** A line drawing on a grid of 20, white on the colour. */
const badge = (colour: string, line: string): string =>
  svg(
    `<rect width="32" height="32" rx="9" fill="${colour}"/><path d="${line}" transform="translate(6 6)" fill="none" stroke="#fff" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round"/>`,
  )

/**
 * One colour per built-in card: the functions of a card share it.
 */
const [BLUE, VIOLET, ORANGE, GREEN] = ['#4f82e6', '#8b6fd6', '#dd8344', '#3f9b8f']

/**
 * Each entry is a finished data URL, built when the module loads, and can stand wherever a
 * picture's address is expected. The paths use coordinates from 0 to 20; badge moves them by 6
 * into the 32 wide square, which leaves a margin of 6 on both sides, so x = 16 lands at 22. The
 * encoding in svg is needed because a bare "#" of a colour would end the URL's data and begin a
 * fragment.
 */
export const drawings = {
  pen: badge(BLUE, 'm4 16 1-4 8-8 3 3-8 8Z'),
  book: badge(
    BLUE,
    'M10 5.500C8.5 4.5 6 4.2 3.5 4.500v10.500c2.5-.3 5 0 6.5 1 1.5-1 4-1.3 6.5-1V4.500c-2.5-.3-5 0-6.5 1Zm0 0V16',
  ),
  glass: badge(BLUE, 'M9 4a5 5 0 1 1 0 10A5 5 0 0 1 9 4Zm4 9 3.5 3.5'),
  bars: badge(VIOLET, 'M5 16V9.500M10 16V4M15 16v-4.5'),
  share: badge(VIOLET, 'M10 4v6h6a6 6 0 1 1-6-6Z'),
  trend: badge(VIOLET, 'm4 14 4-5 3 3 5-7m-3.5 0H16v3.5'),
  house: badge(VIOLET, 'M5 16V4h7v12m0-8h3v8M8 7.500h1M8 11h1M4 16h12'),
  screen: badge(ORANGE, 'M4 4.500h12V13H4ZM10 13v3m-3 0h6'),
  tiles: badge(ORANGE, 'M4 4h5v5H4Zm7 0h5v5h-5Zm-7 7h5v5H4Zm7 0h5v5h-5Z'),
  person: badge(
    GREEN,
    'M10 4a2.700 2.700 0 1 1 0 5.400A2.700 2.700 0 0 1 10 4ZM4.500 16c.5-2.600 2.500-4 5.500-4s5 1.400 5.500 4',
  ),
  compass: badge(
    GREEN,
    'M10 3.500a6.500 6.500 0 1 1 0 13 6.500 6.500 0 0 1 0-13ZM12.800 7.200l-1.700 3.900-3.900 1.700 1.700-3.900Z',
  ),
  talk: badge(GREEN, 'M4 4.500h12V13h-5l-3 3v-3H4Z'),
}
