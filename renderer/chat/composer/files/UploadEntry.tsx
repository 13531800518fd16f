/*
 * A menu entry that adds documents to the next question. The agent's channel and the chosen
 * capability decide the upload type, which in turn gives the accepted extensions, the count and
 * the list that takes the files.
 */
import { useAtomValue } from 'jotai'
import { buttonsInfo, uploadsFor } from '../../../conversation'
import { stayHere, useBotStore, useNormalChatInfoStore } from '../../../conversationList'
import { MenuEntry } from '../../../shell/ui/composer/MenuEntry'
import { chooseFiles, UPLOAD_RULES, type UploadType } from '../../../uploads'

/** Agents whose files have a list and limits of their own. */
const typesOfAgents: Partial<Record<string, UploadType>> = {
  contract: 'ContractFile',
  research: 'Research',
  dataAnalysis: 'DataAnalysis',
  docBot: 'DocBot',
}
const ofWriting = { acceptFile: '.pdf,.doc,.txt' }

export function UploadEntry({ onAdded }: { onAdded: () => void }) {
  const channel = useBotStore((store) => store.botDetailInfo?.channel) ?? ''
  const { specialType } = useNormalChatInfoStore((store) => store.normalChatInfo)
  const { buttonsName } = useAtomValue(buttonsInfo)
  // The agent's channel wins: with "research" the type stays "Research" even if help_read is
  // chosen.
  const type = typesOfAgents[channel] ?? (buttonsName === 'help_read' ? 'Reading' : 'AllFiles')
  // Writing leaves the type alone but replaces the accepted extensions with its own shorter list.
  const isWriting = specialType === 1 || buttonsName === 'zq_melvar'
  const limits = isWriting ? ofWriting : undefined

  const add = async (): Promise<void> => {
    const { accept, count } = UPLOAD_RULES[type]
    // Settled before the dialog opens, as is the place: files chosen after the user has moved on
    // still go to the list they were meant for, but onAdded isn't called.
    const uploads = uploadsFor(type)
    const isStillHere = stayHere()
    // Only a count of exactly 1 restricts the dialog to a single file.
    const files = await chooseFiles({ accept: limits?.acceptFile ?? accept, multiple: count !== 1 })
    uploads.pick(type, files, { limits, isWriting })
    if (isStillHere()) onAdded()
  }
  return <MenuEntry icon="file" label="添加文件" onClick={() => void add()} />
}
