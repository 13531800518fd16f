/** Icons of file kinds: a sheet with the kind's colour and letters. */
function icon(letters: string, color: string): string {
  // Four letters, as in "HTML" or "RMVB", need the smaller type to fit the sheet; up to three get
  // 10.
  const size = letters.length > 3 ? 8 : 10
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32"><path fill="${color}" d="M7 2h13l7 7v18a3 3 0 0 1-3 3H7a3 ` +
    `3 0 0 1-3-3V5a3 3 0 0 1 3-3z"/><path fill="#fff" fill-opacity=".45" d="M20 2l7 7h-5a2 2 0 0 1-2-2z"/><text x="15.5" y="23" ` +
    `fill="#fff" font-family="sans-serif" font-size="${size}" font-weight="700" text-anchor="middle">${letters}</text></svg>`
  // The encoding is necessary: a bare "#" of a colour would start the URL's fragment and cut the
  // drawing off.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}

/**
 * Made once and shared by several extensions: `doc` and `docx` hold the same string.
 */
const word = icon('W', '#2f6fed')
const sheet = icon('X', '#1d9a5b')
const slides = icon('P', '#e0622f')
const jpg = icon('JPG', '#8a5cf6')

/** By extension. Extensions that are missing here show `default`. */
export const ICON_MAP = {
  doc: word,
  docx: word,
  txt: icon('TXT', '#7a8699'),
  csv: icon('CSV', '#1d9a5b'),
  html: icon('HTML', '#e0622f'),
  pdf: icon('PDF', '#dc3d4b'),
  md: icon('MD', '#4b5565'),
  mp3: icon('MP3', '#d1479b'),
  wav: icon('WAV', '#d1479b'),
  mp4: icon('MP4', '#615fff'),
  xlsx: sheet,
  xls: sheet,
  xsl: sheet,
  png: icon('PNG', '#8a5cf6'),
  jpg,
  jpeg: jpg,
  bmp: icon('BMP', '#8a5cf6'),
  ppt: slides,
  pptx: slides,
  pptsx: slides,
  avi: icon('AVI', '#615fff'),
  mov: icon('MOV', '#615fff'),
  wmv: icon('WMV', '#615fff'),
  rmvb: icon('RMVB', '#615fff'),
  svg: icon('SVG', '#8a5cf6'),
  link: icon('URL', '#0e8fb8'),
  default: icon('', '#9aa4b2'),
}

/**
 * `hasOwn` keeps inherited names out: a file ending in "constructor" gets the default icon, not a
 * function. Keys must match exactly, also in case.
 */
export const fileIcon = (extension: string): string =>
  Object.hasOwn(ICON_MAP, extension) ? ICON_MAP[extension as keyof typeof ICON_MAP] : ICON_MAP.default
