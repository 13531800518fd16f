import type { Topic, Turn } from './store'

export const allTurns = ({ turns, hidden }: Topic): Turn[] => [...turns, ...hidden]

/** Ids of all versions of a turn's question, and of all answers to the question as it stands. */
export function versionsOf(topic: Topic, turn: Turn): { questions: string[]; answers: string[] } {
  const beside = allTurns(topic)
    .filter(({ previous }) => previous === turn.previous)
    .toSorted((a, b) => a.askedAt - b.askedAt)
  return {
    questions: [...new Set(beside.map(({ questionId }) => questionId))],
    answers: beside.filter(({ questionId }) => questionId === turn.questionId).map(({ reqId }) => reqId),
  }
}

/** Adds a turn to the branch that is shown, in the place of `instead` and all that follows it. */
export function addTurn(topic: Topic, turn: Turn, instead?: Turn) {
  const at = instead ? topic.turns.indexOf(instead) : topic.turns.length
  topic.hidden.push(...topic.turns.splice(at))
  turn.previous = topic.turns.at(-1)
  topic.turns.push(turn)
}

/** Shows the branch that a question or an answer stands in, to its newest end. */
export function showBranch(topic: Topic, id: string): boolean {
  const all = allTurns(topic).toSorted((a, b) => a.askedAt - b.askedAt)
  const chosen = all.findLast(({ reqId, questionId }) => reqId === id || questionId === id)
  if (!chosen) return false
  const branch: Turn[] = []
  for (let turn: Turn | undefined = chosen; turn; turn = turn.previous) branch.unshift(turn)
  for (let next = chosen; ; branch.push(next)) {
    const after = all.findLast(({ previous }) => previous === next)
    if (!after) break
    next = after
  }
  topic.turns = branch
  topic.hidden = all.filter((turn) => !branch.includes(turn))
  return true
}
