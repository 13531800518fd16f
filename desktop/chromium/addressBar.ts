/** Pages of Chromium's own address bar, two a window: a quarter of all work, and in the way of tools. */
export const ADDRESS_BAR_PAGES = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup', 'WebUIOmniboxFullPopup']
