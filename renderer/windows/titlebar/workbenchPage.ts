import { TAB_BAR_HEIGHT } from '../../../shared/measures'
import { isOnRoute } from '../../../shared/pageProgram'

export const WORKBENCH_TITLE_HEIGHT = TAB_BAR_HEIGHT

/** Whether an address is on the desk's route. That it is one of our own pages, the host has checked. */
export const isWorkbenchPage = (address: string): boolean => isOnRoute(address, 'desk')
