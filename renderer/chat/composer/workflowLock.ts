import { asFields, type ChatRecord, type Fields, firstText, listOfFields } from '../../conversation'

/** The agent has offered options and waits for the user to pick one. */
export const isWorkflowLocked = (agentVersion: number | undefined, newest: ChatRecord | undefined): boolean =>
  (agentVersion ?? 0) >= 2 && newest?.isWorkflowResp === true && optionsOf(newest).length > 0

/** Those that can be picked. */
export const optionsOf = ({ workflowEventData }: ChatRecord): Fields[] =>
  listOfFields(asFields(workflowEventData)?.option).filter(({ text }) => firstText(text))
