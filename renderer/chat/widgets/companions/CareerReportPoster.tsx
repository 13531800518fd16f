/*
 * Draws a career report as a poster whose colours and emblem depend on the role in the report. The
 * role picks a style, the style's colours become CSS variables on the root element, and the
 * stylesheet can read them from there. The figure is inline SVG, so it needs no image to be
 * loaded.
 */
import type { CSSProperties } from 'react'
import type { CareerReport } from '../../../../shared/service/characters'
import { CAREER_ROLE_STYLES } from './careerRoles'
import css from './CareerReportPoster.module.css'

/**
 * Stands in for a role that has no style. The exclamation mark promises that entry 1 exists, so it
 * must stay in the table.
 */
const FIRST = CAREER_ROLE_STYLES[1]!

/** A character's verdict about the user's career, to be kept as a picture. It looks the same in every theme. */
export function CareerReportPoster({ data }: { data: CareerReport }) {
  const style = CAREER_ROLE_STYLES[data.roleEnum] ?? FIRST
  const { keywordColor, commentColor, commentBgColor, salaryColor, mainColor, subColor } = style
  // React's CSSProperties type doesn't know custom properties, hence the cast. The keyword-end
  // colour is the keyword colour with an alpha of zero: #3366ff becomes #3366ff00. That works with
  // six-digit hex colours, so the style table must keep to that form.
  const colours = {
    '--main': mainColor,
    '--sub': subColor,
    '--comment': commentColor,
    '--comment-ground': commentBgColor,
    '--salary': salaryColor,
    '--keyword': keywordColor,
    '--keyword-end': `${keywordColor}00`,
  } as CSSProperties
  return (
    <div id="careerReport" className={css.poster} style={colours}>
      <svg viewBox="0 0 200 150" role="img" aria-label="角色" className={css.figure}>
        <circle cx="100" cy="46" r="30" fill="#ffffff" />
        <path d="M38 150c2-42 26-62 62-62s60 20 62 62Z" fill="#ffffff" fillOpacity=".92" />
        <path
          d={style.emblem}
          transform="translate(80 100) scale(.85)"
          fill="none"
          stroke={commentColor}
          strokeWidth="3"
          strokeLinecap="round"
          strokeLinejoin="round"
        />
        <path
          d="M90 44h.1M110 44h.1M92 56c5 4 11 4 16 0"
          fill="none"
          stroke={commentColor}
          strokeWidth="4"
          strokeLinecap="round"
        />
      </svg>
      <strong className={css.role}>{data.role || style.role}</strong>
      <div className={css.comment}>
        <p>{data.comment}</p>
        <small>内容由BranticOndrel大模型生成</small>
      </div>
      <div className={css.salary}>
        <span>预计涨薪幅度</span>
        <strong>{data.salaryIncrease}</strong>
      </div>
      <p className={css.keywords}>{data.keywords}</p>
    </div>
  )
}
