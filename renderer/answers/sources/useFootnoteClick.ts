/*
 * Listens for clicks on the whole document and turns those on a reference mark into a link, a
 * dialog or a file preview. The click's target leads to the mark, the mark to the answer around
 * it, and both to what is cited. A click that finds no mark, no answer or no citation does
 * nothing.
 */
import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { useBotStore } from '../../conversationList'
import { openPreviewQuietly } from '../../preview'
import { openLink } from '../../shell/openLink'
import { answerAround } from './citingAnswers'
import { type Cited, findCited, findCitedByTurn } from './findCited'
import { citedMemoryAtom, showSource } from './state'

/**
 * Lets every reference mark of the page lead to what it cites.
 * @param hasPreview the page can show files beside the conversation; else they open in a tab
 */
export function useFootnoteClick(hasPreview: boolean): void {
  useEffect(() => {
    const press = (event: MouseEvent): void => handleClick(event, hasPreview)
    document.addEventListener('click', press)
    return () => document.removeEventListener('click', press)
  }, [hasPreview])
}

function handleClick({ target }: MouseEvent, hasPreview: boolean): void {
  // A click may land on a child of the mark, so the search goes upwards.
  const mark = target instanceof Element && target.closest<HTMLElement>('.custom-footnote')
  const around = mark && answerAround(mark)
  if (!around) return
  const index = mark.dataset.index ?? ''
  const isReport = useBotStore.getState().botDetailInfo?.channel === 'deep_report'
  const cited = 'turn' in around ? findCitedByTurn(around.turn, index) : findCited(around.answer, index, isReport)
  if (cited?.kind === 'file' && !hasPreview) openLink(cited.url)
  else if (cited) openCited(cited, mark)
}

function openCited(cited: Cited, mark: HTMLElement): void {
  if (cited.kind === 'page') openLink(cited.address)
  else if (cited.kind === 'memory') getDefaultStore().set(citedMemoryAtom, { memory: cited.memory, mark })
  else if (cited.kind === 'source') void showSource(cited.source)
  else {
    // The address is consulted only when the name is empty: "plan.docx" gives "docx", while a name
    // without an ending gives "pdf" whatever the address says.
    const ext = /\.(\w+)$/.exec(cited.name || new URL(cited.url).pathname)?.[1] ?? 'pdf'
    void openPreviewQuietly({ name: cited.name, ext, previewUrl: cited.url, downloadUrl: cited.url })
  }
}
