/*
 * Draws the fixed greeting, which takes no props and keeps no state.
 */
import css from './welcome.module.css'

export const Welcome = () => (
  <header className={css.welcome}>
    <h1>今天有什么可以帮你？</h1>
    <p>提问、讨论，或一起理清思路</p>
  </header>
)
