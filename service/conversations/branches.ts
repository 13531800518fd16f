import type { Topic, Turn } from './store'

export const allTurns = ({ turns, hidden }: Topic): Turn[] => [...turns, ...hidden]

export interface Versions {
  /** Of a turn's question. */
  questions: string[]
  /** Of the answer to the question as it stands. */
  answers: string[]
}

/** Answers a function that names all versions of a turn, oldest first. */
export function findVersions(topic: Topic): (turn: Turn) => Versions {
  const beside = new Map<Turn | undefined, Turn[]>()
  for (const turn of allTurns(topic)) beside.set(turn.previous, [...(beside.get(turn.previous) ?? []), turn])
  return ({ previous, questionId }) => {
    const turns = (beside.get(previous) ?? []).toSorted((a, b) => a.askedAt - b.askedAt)
    return {
      questions: [...new Set(turns.map((turn) => turn.questionId))],
      answers: turns.filter((turn) => turn.questionId === questionId).map(({ reqId }) => reqId),
    }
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
