/** Pixels that the host keeps free above the tabs. */
export const WORKBENCH_TITLE_HEIGHT = 64

/** Whether an address is on the desk's route. That it is one of our own pages, the host has checked. */
export const isWorkbenchPage = (address: string): boolean => /#\/?desk(?:[/?]|$)/.test(address)
