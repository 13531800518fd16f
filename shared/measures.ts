/** Height in pixels of the main window's title bar, below which the tabs and the side panel begin. */
export const TAB_BAR_HEIGHT = 64

/** Of the assistant beside web pages, in pixels. */
export const PANEL_WIDTH = { least: 300, most: 500 }
