/*
 * Draws the picture beside the login form: a window frame with a sample of the workbench and a
 * slogan. The sample is one static SVG on a 640 by 400 grid; three lists of texts are laid out in
 * rows by index, and the rest has fixed coordinates.
 */
import css from './ProductPreview.module.css'

/**
 * Rows are 30 apart from y 55. The highlight is a fixed bar from 76 to 104, so it marks the second
 * entry, whose icon spans 85 to 96; reordering changes which place looks selected. The first icon
 * is rounded into a circle.
 */
const places = ['对话', '工作', '技能与连接器', 'Ondrel空间']
/**
 * The texts are also the React keys, so they must differ. Baselines run from 214 to 292 in steps
 * of 26, above the circle that begins at 366.
 */
const recent = ['访谈整理成一页要点', '新品发布会大纲', '周末去哪儿走走', '英文邮件润色']
/**
 * Three rows end at 162. A fourth would reach 190, close to the sentence at 204.
 */
const steps = ['读完 3 份访谈记录', '归纳出 5 个共同的问题', '写成一页要点']

/** The workbench at work, drawn with the theme's own colours. */
function Workbench() {
  // The sidebar ends at 168 and the content runs from 204 to 604, which leaves 36 on either side;
  // the request bubble (372 + 232) and the input box (204 + 400) both end at 604.
  return (
    <svg viewBox="0 0 640 400" role="img" aria-label="Ondrel工作台示例界面" className={css.workbench}>
      <rect width="640" height="400" className={css.paper} />
      <rect width="168" height="400" className={css.sidebar} />
      <text x="20" y="30" className={css.brand}>
        BranticOndrel
      </text>
      <rect x="10" y="76" width="148" height="28" rx="8" className={css.quiet} />
      {places.map((place, row) => (
        <g key={place} transform={`translate(20 ${55 + row * 30})`}>
          <rect width="11" height="11" rx={row ? 3 : 5.5} className={css.outline} />
          <text x="22" y="10">
            {place}
          </text>
        </g>
      ))}
      <text x="20" y="190" className={css.caption}>
        最近历史
      </text>
      {recent.map((title, row) => (
        <text key={title} x="20" y={214 + row * 26} className={css.secondary}>
          {title}
        </text>
      ))}
      <circle cx="26" cy="376" r="10" className={css.accentSoft} />
      <rect x="44" y="372" width="52" height="8" rx="4" className={css.quiet} />

      <rect x="372" y="26" width="232" height="36" rx="12" className={css.quiet} />
      <text x="488" y="48.5" textAnchor="middle">
        把这三份访谈整理成一页要点
      </text>

      {steps.map((step, row) => (
        <g key={step} transform={`translate(204 ${92 + row * 28})`}>
          <circle cx="7" cy="7" r="7" className={css.accentSoft} />
          <path d="m4 7.2 2.2 2.2L10.2 5" className={css.check} />
          <text x="24" y="11.5" className={css.secondary}>
            {step}
          </text>
        </g>
      ))}
      <text x="204" y="204">
        要点已经写好。三位受访者都提到了同一件事：
      </text>
      <text x="204" y="226">
        上手很快，但找不到历史文件。
      </text>

      <rect x="204" y="246" width="212" height="52" rx="10" className={css.card} />
      <rect x="216" y="257" width="24" height="30" rx="4" className={css.accentSoft} />
      <path d="M222 266h12M222 272h12M222 278h7" className={css.check} />
      <text x="252" y="269">
        访谈要点.docx
      </text>
      <text x="252" y="286" className={css.caption}>
        刚刚完成
      </text>

      <rect x="204" y="332" width="400" height="48" rx="14" className={css.card} />
      <text x="222" y="360.5" className={css.caption}>
        接下来想完成什么？
      </text>
      <circle cx="580" cy="356" r="13" className={css.primary} />
      <path d="M580 362v-12m-5 5 5-5 5 5" className={css.arrow} />
    </svg>
  )
}

export function ProductPreview() {
  return (
    <div className={css.preview}>
      <div className={css.window}>
        <div className={css.bar}>
          <span className={css.dots} aria-hidden="true">
            <i />
            <i />
            <i />
          </span>
          BranticOndrel
        </div>
        <Workbench />
      </div>
      <div className={css.slogan}>
        <p>从一个想法，到无限可能</p>
        <p>与Ondrel一起，让灵感发生。</p>
      </div>
    </div>
  )
}
