export const MAIN_WINDOW_CONFIG = {
  WINDOW: { DEFAULT_WIDTH: 1280, DEFAULT_HEIGHT: 800, MIN_WIDTH: 800, MIN_HEIGHT: 700 },
}

/** Height in pixels of the title bar, below which the tabs and the side panel begin. */
export const TAB_BAR_HEIGHT = 64
