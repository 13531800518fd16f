import { createHash } from 'node:crypto'

const SKIES = [
  ['#fbd3a2', '#f7a58b'],
  ['#a8d5f2', '#e6f3fb'],
  ['#c3b8ee', '#f4d9e8'],
  ['#9fd8cb', '#eaf6d9'],
  ['#8fb0e8', '#f8d7b9'],
] as const
const NIGHT = ['#10162f', '#34305a'] as const
const HILLS = ['#5f8f7b', '#4f7f9c', '#8a6f9c', '#7a9160', '#a9775f']

/** A quiet landscape that always looks the same for a name. */
export function drawScene(name: string): string {
  const [a = 0, b = 0, c = 0, d = 0] = createHash('sha256').update(name).digest()
  const [top, bottom] = name === 'night' ? NIGHT : (SKIES[a % SKIES.length] ?? SKIES[0])
  const hill = HILLS[b % HILLS.length]
  const ridge = 240 + (c % 60)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 400" width="640" height="400"><defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient></defs><path fill="url(#g)" d="M0 0h640v400H0z"/><circle cx="${90 + d * 1.8}" cy="${90 + (a % 50)}" r="${28 + (b % 22)}" fill="#fff" opacity=".85"/><path fill="${hill}" opacity=".45" d="M0 ${ridge}Q160 ${ridge - 110} 320 ${ridge - 20}T640 ${ridge - 50}V400H0z"/><path fill="${hill}" opacity=".9" d="M0 ${ridge + 60}Q200 ${ridge - 10} 380 ${ridge + 50}T640 ${ridge + 20}V400H0z"/></svg>`
}

const SHAPES = [
  '<path d="M30 26h26l14 14v32H30z"/><path d="M38 50h24M38 60h16" stroke="currentColor" stroke-width="4"/>',
  '<path d="M28 68V50h12v18zM44 68V34h12v34zM60 68V42h12v26z"/>',
  '<circle cx="50" cy="50" r="22"/><path d="M50 38v14l10 6" stroke="currentColor" stroke-width="5" fill="none"/>',
  '<rect x="26" y="32" width="48" height="36" rx="6"/><path d="M27 36l23 18 23-18" stroke="currentColor" stroke-width="4" fill="none"/>',
  '<path d="M50 26l7 16 17 2-13 12 4 17-15-9-15 9 4-17-13-12 17-2z"/>',
]

/** A small sign on a coloured ground, always the same for a name. */
export function drawBadge(name: string): string {
  const [a = 0, b = 0] = createHash('sha256').update(name).digest()
  const ground = HILLS[a % HILLS.length]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="100" height="100"><rect width="100" height="100" rx="24" fill="${ground}"/><g fill="#fff" color="${ground}">${SHAPES[b % SHAPES.length]}</g></svg>`
}
