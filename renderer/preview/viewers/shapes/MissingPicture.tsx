import css from './MissingPicture.module.css'

/** Stands where a picture can't be drawn, as large as that. */
export const MissingPicture = () => (
  <div className={css.place}>
    <span>这种图片不能在这里显示</span>
  </div>
)
