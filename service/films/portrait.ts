/** The virtual people and their backgrounds: ellipses, so that pages and films can show the same drawing. */

/** Centre, radii, colour. */
type Ellipse = [x: number, y: number, width: number, height: number, colour: string]

/**
 * Both sides must stay multiples of 16: the film format is fixed at 32 × 18 blocks, which is 512 ×
 * 288 pixels.
 */
export const WIDTH = 512
export const HEIGHT = 288

export interface Person {
  name: string
  skin: string
  hair: string
  hasLongHair?: boolean
  clothes: string
}

/**
 * The place in this list is the person's number. Ids and picture addresses are built from it, so a
 * new person belongs at the end; one put in between would shift everyone after it.
 */
export const PEOPLE: readonly Person[] = [
  { name: '小雨', skin: '#f2cdb2', hair: '#3a2a26', clothes: '#e9e2d6' },
  { name: '书宁', skin: '#eec3a2', hair: '#22242b', hasLongHair: true, clothes: '#5f7fb5' },
  { name: '阿泽', skin: '#d9a683', hair: '#2b211d', clothes: '#4f7a67' },
  { name: '一诺', skin: '#f4d4bd', hair: '#6b4a35', hasLongHair: true, clothes: '#c98a94' },
  { name: '老林', skin: '#e3b793', hair: '#9a9a9a', clothes: '#5a5f6e' },
  { name: '青青', skin: '#f0c8a8', hair: '#1f1d26', hasLongHair: true, clothes: '#86a873' },
  { name: '子墨', skin: '#c8916c', hair: '#17181c', clothes: '#c7a154' },
  { name: '安然', skin: '#f3d0b6', hair: '#8a5a3c', hasLongHair: true, clothes: '#7d6aa8' },
  { name: '大川', skin: '#dbab88', hair: '#33291f', clothes: '#a9604c' },
  { name: '木木', skin: '#f1cbb0', hair: '#4b3a33', clothes: '#5b9aa0' },
]

/** Colours of the upper and the lower edge, then of what stands at the horizon. */
const STAGES = [
  ['#c9dcec', '#eef1ee', '#a9bfae'],
  ['#f3d9bd', '#f8ece0', '#cfa58a'],
  ['#1d2444', '#4a4270', '#30305a'],
  ['#d5e6d3', '#f2f4e6', '#8fb08c'],
  ['#d8d2ec', '#f3e7ef', '#a99bc4'],
  ['#e5e7ea', '#f7f7f5', '#c3c8cf'],
] as const
export const STAGE_COUNT = STAGES.length

/**
 * Vertical radii in pixels, by mouth number.
 */
const MOUTHS = [1.6, 4, 6.5, 9] as const

/**
 * Numbers past the end wrap round: with six stages, 8 gives stage 2. Anything that finds no entry,
 * such as NaN, falls back to the first.
 */
const stageAt = (stage: number) => STAGES[stage % STAGES.length] ?? STAGES[0]

function shapesOfStage(stage: number): Ellipse[] {
  const [, , far] = stageAt(stage)
  return [
    [430, 66, 24, 24, '#ffffff'],
    [110, 300, 200, 90, far],
    [420, 310, 210, 110, far],
  ]
}

/** @param mouth 0 closed to 3 wide open */
function shapesOfPerson({ skin, hair, hasLongHair, clothes }: Person, mouth: number): Ellipse[] {
  // Ordered from back to front. The face must come after the long hair and the neck, and the
  // fringe, eyes and mouth after the face.
  return [
    [256, hasLongHair ? 150 : 118, hasLongHair ? 68 : 60, hasLongHair ? 102 : 70, hair],
    [256, 336, 140, 122, clothes],
    [256, 208, 21, 34, skin],
    [256, 134, 50, 62, skin],
    [256, 84, 52, 26, hair],
    [237, 136, 4.5, 5.5, '#2a2320'],
    [275, 136, 4.5, 5.5, '#2a2320'],
    [226, 154, 9, 5, '#eeb09c'],
    [286, 154, 9, 5, '#eeb09c'],
    [256, 168, 12, MOUTHS[mouth] ?? MOUTHS[0], '#8f3a3f'],
  ]
}

/** The background, the person, or both. */
export function portraitSvg(stage?: number, person?: Person): string {
  // Without a stage nothing is drawn behind the person, so the picture stays transparent there.
  // The still picture shows mouth 1.
  const behind = stage === undefined ? [] : shapesOfStage(stage)
  const ellipses = [...behind, ...(person ? shapesOfPerson(person, 1) : [])].map(
    ([x, y, width, height, colour]) => `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="${colour}"/>`,
  )
  const [top, bottom] = stageAt(stage ?? 0)
  const ground =
    stage === undefined
      ? ''
      : `<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient></defs><path fill="url(#g)" d="M0 0h${WIDTH}v${HEIGHT}H0z"/>`
  // SVG paints in order, so the ground has to precede the ellipses.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${HEIGHT}" width="${WIDTH}" height="${HEIGHT}">${ground}${ellipses.join('')}</svg>`
}

type Colour = readonly [red: number, green: number, blue: number]

const parse = (colour: string): Colour => {
  // Two hex digits for each colour: "#f2cdb2" becomes 242, 205, 178.
  const value = parseInt(colour.slice(1), 16)
  return [value >> 16, (value >> 8) & 255, value & 255]
}

/**
 * A share of 0 gives the first colour and 1 gives the other.
 */
const mix = (one: Colour, other: Colour, share: number): Colour => [
  one[0] + (other[0] - one[0]) * share,
  one[1] + (other[1] - one[1]) * share,
  one[2] + (other[2] - one[2]) * share,
]

const BLOCK = 16

/** The same drawing as the blocks of a film: 256 bytes Y, 64 Cb, 64 Cr each. A list for each mouth. */
export function portraitBlocks(stage: number, person: Person): Uint8Array[][] {
  const [top, bottom] = stageAt(stage).map(parse) as [Colour, Colour, Colour]
  const [closed, ...open] = MOUTHS.map((_, mouth) => {
    // Reversed, so that the search below meets the front shape first and shows what SVG would
    // paint last.
    const shapes = [...shapesOfStage(stage), ...shapesOfPerson(person, mouth)].toReversed()
    const coloured = shapes.map(([x, y, width, height, colour]) => ({ x, y, width, height, colour: parse(colour) }))
    return (x: number, y: number): Colour => {
      // Below 1 the point lies inside the ellipse. A point in no shape takes the colour of the sky
      // at its height.
      const shape = coloured.find((one) => ((x - one.x) / one.width) ** 2 + ((y - one.y) / one.height) ** 2 < 1)
      return shape?.colour ?? mix(top, bottom, y / HEIGHT)
    }
  }) as [Painter, ...Painter[]]
  // Row by row from the top left, the order in which the film expects its blocks: with 32 in a
  // row, index 33 is at x 16, y 16.
  const places = Array.from({ length: (WIDTH / BLOCK) * (HEIGHT / BLOCK) }, (_, index) => ({
    x: (index % (WIDTH / BLOCK)) * BLOCK,
    y: Math.floor(index / (WIDTH / BLOCK)) * BLOCK,
  }))
  // Drawn in full once. The other mouths borrow these very objects, because the film recognises an
  // unchanged block by identity; a copy with equal bytes would be sent again.
  const first = places.map(({ x, y }) => drawBlock(closed, x, y))
  // The widest mouth covers x 244 to 268 and y 159 to 177, which touches these six blocks. If the
  // mouth moves or grows, this area must grow with it, or parts of it stay closed.
  const isAtMouth = ({ x, y }: { x: number; y: number }) => x >= 240 && x < 272 && y >= 144 && y < 192
  return [
    first,
    ...open.map((painter) =>
      places.map((place, index) => (isAtMouth(place) ? drawBlock(painter, place.x, place.y) : first[index]!)),
    ),
  ]
}

/**
 * Coordinates may be fractions, since a pixel is sampled at several points inside it.
 */
type Painter = (x: number, y: number) => Colour

function drawBlock(colourAt: Painter, left: number, top: number): Uint8Array {
  const block = new Uint8Array(384)
  // Steps of two, because four neighbouring pixels share one Cb and one Cr value, while each has
  // its own Y.
  for (let y = 0; y < BLOCK; y += 2)
    for (let x = 0; x < BLOCK; x += 2) {
      let [cb, cr] = [0, 0]
      for (const [right, down] of [
        [0, 0],
        [1, 0],
        [0, 1],
        [1, 1],
      ] as const) {
        const [red, green, blue] = smooth(colourAt, left + x + right, top + y + down)
        // Storing into the byte array cuts off the fraction, so the extra 0.5 rounds. White comes
        // out as 235 and black as 16, the limits of video range.
        block[(y + down) * BLOCK + x + right] = 16.5 + 0.257 * red + 0.504 * green + 0.098 * blue
        // A quarter from each of the four pixels adds up to their average.
        cb += (-0.148 * red - 0.291 * green + 0.439 * blue) / 4
        cr += (0.439 * red - 0.368 * green - 0.071 * blue) / 4
      }
      // The place in an 8 × 8 plane: x 6 and y 4 give 2 * 8 + 3 = 19, so Cb goes to byte 275 and
      // Cr to byte 339.
      const place = (y / 2) * (BLOCK / 2) + x / 2
      block[256 + place] = 128.5 + cb
      block[320 + place] = 128.5 + cr
    }
  return block
}

/** Edges take the colour between: four looks at a pixel. */
const smooth = (colourAt: Painter, x: number, y: number): Colour =>
  mix(
    mix(colourAt(x + 0.25, y + 0.25), colourAt(x + 0.75, y + 0.25), 0.5),
    mix(colourAt(x + 0.25, y + 0.75), colourAt(x + 0.75, y + 0.75), 0.5),
    0.5,
  )
