import css from './AppearanceSetting.module.css'

/** The main window in a theme, in a few strokes. */
export const WindowSketch = ({ theme }: { theme: 'light' | 'dark' }) => (
  <svg data-theme={theme} className={css.sketch} viewBox="0 0 172 88" preserveAspectRatio="xMinYMid slice">
    <rect className={css.side} width="46" height="88" />
    {[30, 22, 26, 18].map((width, index) => (
      <rect key={index} className={css.line} x="8" y={16 + index * 12} width={width} height="4" rx="2" />
    ))}
    <rect className={css.line} x="84" y="20" width="50" height="5" rx="2.5" />
    <rect className={css.composer} x="60.5" y="34.5" width="97" height="26" rx="6" />
    <circle className={css.send} cx="149" cy="52" r="4" />
  </svg>
)
