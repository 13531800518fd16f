/** Height in pixels of the main window's title bar, below which the tabs and the side panel begin. */
export const TAB_BAR_HEIGHT = 64
