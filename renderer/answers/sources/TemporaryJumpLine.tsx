/*
 * Draws a line of texts that lead on from an answer, linking those with a web address and leaving
 * the others as plain text. Without any pieces it draws nothing.
 */
import { useMemo } from 'react'
import { firstText, listOfFields, parseFields } from '../../conversation'
import { isWebAddress } from '../../shell/openLink'
import css from './lines.module.css'

/**
 * The block arrives with its code fence, and both the opening ```temporary_jump and the closing
 * ``` must go before the rest can be parsed.
 */
const piecesOf = (fence: string) =>
  listOfFields(parseFields(fence.replaceAll(/```(temporary_jump)?/g, ''))?.txtArray).map(({ text, jumpUrl }) => ({
    text: firstText(text),
    address: firstText(jumpUrl),
  }))

/** Leads on from an answer. @param temporaryJump a block of texts, some of them with an address */
export function TemporaryJumpLine({ temporaryJump }: { temporaryJump: string }) {
  const pieces = useMemo(() => piecesOf(temporaryJump), [temporaryJump])
  return (
    pieces.length > 0 && (
      <p className={css.jump}>
        {pieces.map(({ text, address }, index) =>
          isWebAddress(address) ? (
            <a key={index} href={address} target="_blank" rel="noopener">
              {text}
            </a>
          ) : (
            text
          ),
        )}
      </p>
    )
  )
}
