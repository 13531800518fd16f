/** How the poster of each of the nine roles looks. Colours with an opacity of their own are red, green and blue. */
export interface CareerRoleStyle {
  role: string
  keywordColor: string
  commentColor: string
  commentBgColor: string
  salaryColor: string
  mainColor: string
  subColor: string
  /** What the figure holds, on a grid of 48. */
  emblem: string
}

const purple = {
  keywordColor: '#9989F8',
  commentColor: '#535091',
  commentBgColor: '147,136,210',
  salaryColor: '#D0B4FF',
  mainColor: '29,0,204',
  subColor: '245,204,80',
}
const green = {
  keywordColor: '#5FAF8E',
  commentColor: '#50916D',
  commentBgColor: '74,185,105',
  salaryColor: '#CCE877',
  mainColor: '0,167,28',
  subColor: '244,233,59',
}
const blue = {
  keywordColor: '#5889E4',
  commentColor: '#5C88E4',
  commentBgColor: '112,158,220',
  salaryColor: '#B1D2FF',
  mainColor: '37,102,223',
  subColor: '251,148,129',
}
const yellow = {
  keywordColor: '#EFB33F',
  commentColor: '#C28324',
  commentBgColor: '215,162,48',
  salaryColor: '#FFF0AB',
  mainColor: '216,137,0',
  subColor: '216,137,0',
}

export const CAREER_ROLE_STYLES: Readonly<Record<number, CareerRoleStyle>> = {
  1: { ...purple, role: '逻辑学家', emblem: 'M8 8h32v32H8ZM16 16h16v16H16ZM24 8v8M24 32v8M8 24h8M32 24h8' },
  2: { ...purple, role: '指挥官', emblem: 'M12 42V6M12 8h26l-7 9 7 9H12' },
  3: { ...green, role: '提倡者', emblem: 'M8 20h8l18-10v28L16 28H8ZM17 28l4 12M39 18c3 4 3 8 0 12' },
  4: {
    ...green,
    role: '主人公',
    emblem:
      'm24 6 5.500 11.500 12.500 1.800-9 8.800 2.100 12.500L24 34.700 12.900 40.600 15 28.100l-9-8.800 12.500-1.800Z',
  },
  5: { ...blue, role: '守卫者', emblem: 'M24 5l16 6v13c0 9-7 15-16 19C15 39 8 33 8 24V11ZM16 24l6 6 11-12' },
  6: { ...blue, role: '执政官', emblem: 'M6 18 24 7l18 11ZM12 18v18M20 18v18M28 18v18M36 18v18M6 40h36' },
  7: { ...yellow, role: '鉴赏家', emblem: 'M14 8h20l8 11-18 22L6 19ZM6 19h36M18 19l6 22 6-22' },
  8: { ...yellow, role: '探险家', emblem: 'M24 5a19 19 0 1 1 0 38 19 19 0 0 1 0-38ZM32 16l-5 11-11 5 5-11Z' },
  9: { ...yellow, role: '企业家', emblem: 'M7 40h34M12 40V28M22 40V20M32 40V12M10 18 20 9l6 4L38 5' },
}
