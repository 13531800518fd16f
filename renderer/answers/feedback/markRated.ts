import type { ChatSession, ChatRecord } from '../../conversation'

/** Shows a rating with its answer, wherever that stands by now. @param status 1 liked, 2 disliked */
export function markRated(session: ChatSession, sid: string, status: 1 | 2): void {
  const rated = <T extends ChatRecord>(record: T): T => (record.sid === sid ? { ...record, status } : record)
  session.update(({ mergedList, trees, turns }) => ({
    mergedList: mergedList.map(rated),
    trees: trees.map((tree) => ({ ...tree, historyList: tree.historyList.map(rated) })),
    turns: turns.map((turn) =>
      turn.response?.sid === sid ? { ...turn, response: { ...turn.response, status } } : turn,
    ),
  }))
}
