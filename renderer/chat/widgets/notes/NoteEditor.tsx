import { Button, Input } from 'antd'
import { useState } from 'react'
import { useStore } from 'zustand'
import type { Id } from '../../../../shared/service/endpoint'
import { notes as calls } from '../../../../shared/service/notes'
import { call } from '../../../shell/api/call'
import { popups } from '../../../shell/popups'
import { tellFailure } from '../../../shell/tellFailure'
import { TtsModule, VoicePlayIcon } from '../../../speech'
import type { Notebook } from './Notebook'
import css from './notes.module.css'
import { type NoteField, unsavedNotes } from './unsavedNotes'

interface NoteEditorProps {
  book: Notebook
  id: Id
}

/** One note. Each field is stored when the user leaves it. */
export function NoteEditor({ book, id }: NoteEditorProps) {
  const stored = useStore(book.store, ({ notes, found }) => [...notes, ...(found ?? [])].find((note) => note.id === id))
  const typed = useStore(unsavedNotes.edits, (edits) => edits[id])
  const isNew = useStore(book.store, (state) => state.isNew)
  const text = { title: '', description: '', content: '', ...stored, ...typed }
  const field = (name: NoteField, hint: string, maxLength: number) => ({
    'aria-label': hint,
    placeholder: hint,
    maxLength,
    value: text[name],
    variant: 'borderless' as const,
    onChange: ({ target }: { target: { value: string } }) =>
      unsavedNotes.write(id, name, target.value, stored?.[name] ?? ''),
    onBlur: () => void book.saveAll(),
  })
  return (
    <div className={css.editor}>
      <Input {...field('title', '标题', 50)} className={css.title} autoFocus={isNew} />
      <Input.TextArea
        {...field('description', '摘要', 76)}
        title={text.description}
        autoSize={{ minRows: 1, maxRows: 2 }}
      />
      <Input.TextArea {...field('content', '内容', 8000)} className={css.content} />
      <ReadAloud text={text.content} />
    </div>
  )
}

function ReadAloud({ text }: { text: string }) {
  const [reading, setReading] = useState<{ text: string; language: string } | null>(null)
  const [isLoading, setLoading] = useState(false)
  const toggle = async (): Promise<void> => {
    if (reading) return setReading(null)
    if (!text.trim()) return void popups.message.info('请输入内容')
    setLoading(true)
    try {
      const { language = '' } = (await call(calls.detectLanguage, { body: { text } })) ?? {}
      setReading({ text, language })
    } catch (error) {
      tellFailure(error, '请求出错')
    } finally {
      setLoading(false)
    }
  }
  return (
    <>
      <Button
        type="text"
        className={css.read}
        aria-label={reading ? '停止语音播报' : undefined}
        disabled={isLoading}
        onClick={() => void toggle()}
      >
        <VoicePlayIcon isPlaying={reading !== null} />
        语音播报
      </Button>
      {reading && (
        <TtsModule
          audioText={reading.text}
          language={reading.language || undefined}
          isAudioPlaying
          changeAudioBtn={() => setReading(null)}
        />
      )}
    </>
  )
}
