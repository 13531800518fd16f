/*
 * Collects a text and its two languages and turns them into a question when the dialog asks for
 * one. What is typed goes both into state and to `source`, which reports the found or chosen
 * source language back through `setCurrent`; the target is plain state. The dialog reads the
 * result through `getData` on the ref, which returns nothing once it has shown a warning.
 */
import { Input } from 'antd'
import { type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { cutName } from '../../../shared/cutName'
import { transPluginDetect } from '../../conversation'
import { TRANSLATE_LANGUAGES } from '../../markdown'
import { popups } from '../../shell/popups'
import type { DialogForm } from '../DialogForm'
import css from '../dialogs.module.css'
import type { DialogQuestion } from '../dialogQuestion'
import { LanguageChoice } from './LanguageChoice'
import { refusalOfPair } from './languages'
import { SourceLanguage } from './SourceLanguage'

const NAME_LENGTH = 10

export function TextTranslateForm({ ref }: { ref: Ref<DialogForm<DialogQuestion>> }) {
  const [content, setContent] = useState('')
  const [current, setCurrent] = useState<string>()
  const [target, setTarget] = useState<string>()
  // Made by an initialiser, so that one instance with its timer and its choice lives through all
  // redraws.
  const [source] = useState(() => new SourceLanguage(transPluginDetect, setCurrent))
  useEffect(() => () => source.end(), [source])

  useImperativeHandle(ref, () => ({
    getData() {
      // The languages are judged before the content, so an empty form first asks for a source
      // language. Spaces alone count as no content.
      const refusal = refusalOfPair({ current, target }) ?? (content.trim() ? undefined : '请输入需要翻译的内容')
      if (refusal) {
        void popups.message.warning(refusal)
        return undefined
      }
      return {
        text: content,
        conversationName: `文本翻译：${cutName(content, NAME_LENGTH)}`,
        translation: { type: 'text', content, imgUrl: '', from: current, to: target },
      }
    },
  }))
  const swap = (): void => {
    // Both lines read the values of this drawing: en and cn become cn and en. The new source
    // counts as chosen, so typing no longer changes it.
    source.choose(target)
    setTarget(current)
  }
  return (
    <>
      <LanguageChoice
        languages={TRANSLATE_LANGUAGES}
        pair={{ current, target }}
        placeholder="自动检测"
        canClear
        onChange={(change) => ('current' in change ? source.choose(change.current) : setTarget(change.target))}
        onSwap={swap}
      />
      <div className={css.field}>
        <Input.TextArea
          autoFocus
          aria-label="需要翻译的内容"
          placeholder="请输入需要翻译的内容"
          style={{ height: 180 }}
          maxLength={2000}
          showCount
          value={content}
          onChange={({ target: { value } }) => {
            setContent(value)
            source.follow(value)
          }}
        />
      </div>
    </>
  )
}
