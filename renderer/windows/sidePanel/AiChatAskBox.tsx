/*
 * Draws the side panel's ask box and the row of buttons above it. The input gets no value here:
 * its element is handed to the panel, and sending from the box passes no text. The session decides
 * what can be pressed: while an answer is coming, a stop button replaces the function and
 * new-dialog buttons, and sending is disabled.
 */
import { Button } from 'antd'
import { useEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { isBusy, useChat } from '../../conversation'
import { zh } from '../../shell/texts/zh'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { Icon } from '../../shell/ui/marks/Icon'
import { takeFocus } from '../../shell/utilities'
import { ComposerBox } from '../../shell/ui/composer/ComposerBox'
import { ComposerInput } from '../../shell/ui/composer/ComposerInput'
import { SendStopButton } from '../../shell/ui/composer/SendStopButton'
import type { AiChatPanel } from './AiChatPanel'
import css from './AiChatAskBox.module.css'
import { handleFunctionButtonClick } from './handleFunctionButtonClick'
import { panelPlaces as places } from './panelPlaces'
import { WebFunctionButtons } from './WebFunctionButtons'

export function AiChatAskBox({ panel }: { panel: AiChatPanel }) {
  const quote = useStore(panel.state, (state) => state.quote)
  // False while an answer is coming. The send button is told answering={false} throughout, as
  // stopping has its own button in the row above.
  const complete = !useChat(panel.session, isBusy)
  const loading = useChat(panel.session, (state) => state.answerLoading)
  // Stricter than a running answer: it disables the input as well, whereas during an answer the
  // next question can already be typed.
  const locked = !useChat(panel.session, (state) => state.enabled)
  const hasQuestions = useChat(panel.session, (state) => state.turns.length + state.mergedList.length > 0)
  const input = useRef<HTMLTextAreaElement>(null)

  // The panel holds the element only while the box is mounted. When the box is replaced under a
  // new key, React runs the old cleanup before the new effect, so null can't overwrite the new
  // element.
  useEffect(() => {
    panel.takeInput(input.current)
    return () => panel.takeInput(null)
  }, [panel])
  // A quote that arrives brings the focus to the input. Removing it runs the effect, too, but the
  // empty string is passed over and the focus stays where it is.
  useEffect(() => {
    if (input.current && quote) takeFocus(input.current)
  }, [quote])

  return (
    <div className={css.askBox}>
      <div className={css.row}>
        {complete && !locked && (
          <WebFunctionButtons onButtonClick={(id) => void handleFunctionButtonClick(panel, id)} />
        )}
        <span className={css.spacer} />
        {complete && hasQuestions && <NewDialogButton panel={panel} />}
        {!complete && (
          <Button size="small" onClick={() => panel.stopAnswer()}>
            停止输出
          </Button>
        )}
      </div>
      <ComposerBox
        isAnswering={!complete}
        chips={
          quote && (
            <div className={css.quote}>
              <span title={quote}>{quote}</span>
              <IconButton icon="close" size={20} label="取消引用" onClick={() => panel.state.setState({ quote: '' })} />
            </div>
          )
        }
        actions={
          <>
            {places.tools.map((Tool, index) => (
              <Tool key={index} panel={panel} input={input} voice={panel.voice} disabled={!complete || locked} />
            ))}
            <SendStopButton
              answering={false}
              busy={loading}
              disabled={!complete || locked}
              onSend={() => void panel.handleSendBtnClick()}
              onStop={() => panel.stopAnswer()}
            />
          </>
        }
      >
        <ComposerInput
          ref={input}
          aria-label="描述网页问题"
          placeholder="请描述网页问题"
          disabled={locked}
          keypadBreaks
          onSubmit={() => void panel.handleSendBtnClick()}
        />
      </ComposerBox>
    </div>
  )
}

/**
 * Shown once no answer is running and there is a question to leave behind.
 */
const NewDialogButton = ({ panel }: { panel: AiChatPanel }) => (
  <Button size="small" type="text" icon={<Icon name="plus" size={14} />} onClick={() => void panel.handleNewDialog()}>
    {zh.newDialog}
  </Button>
)
