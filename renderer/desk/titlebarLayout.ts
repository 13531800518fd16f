import type { ChatListItem } from '../../shared/service/conversations'
import type { WorkbenchTitlebarLayout } from '../../shared/channels/workbench'
import type { DeskMode } from '../conversationList'

/** What the main area shows. */
export type Surface = 'conversation' | 'catalog' | 'history' | 'space'

const surfaceTitles: Record<Exclude<Surface, 'conversation'>, string> = {
  history: '历史对话',
  space: 'Ondrel空间',
  catalog: '技能与连接器',
}

export function deskTitle(
  surface: Surface,
  mode: DeskMode,
  conversations: readonly ChatListItem[],
  currentChatId: number | string,
  /** The agent or character that it is with. */
  companion = '',
): string {
  if (surface !== 'conversation') return surfaceTitles[surface]
  const current = conversations.find(({ id }) => String(id) === String(currentChatId))
  return companion || current?.chatListName || (mode === 'work' ? '新任务' : '新对话')
}

/** How the title bar goes on above the desk: where sidebar and canvas end, and the colour beside them. */
export const titlebarLayout = (
  surface: Surface,
  widths: { sidebar: number; spaceNavigation: number },
  title: string,
): WorkbenchTitlebarLayout => ({
  canvasWidth: widths.sidebar + (surface === 'space' ? widths.spaceNavigation : 0),
  sidebarWidth: widths.sidebar,
  contentSurface: surface === 'history' ? 'surface' : 'background',
  title,
})
