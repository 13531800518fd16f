/*
 * The form for an article from the user's own points, with optional settings that fold out. It
 * holds the article and the upload queue, while the settings get both and report changes as parts
 * that are merged in. Nothing is sent from here: the dialog around it calls `getData` through the
 * ref on submit, which checks the entries and returns the article or warns the user.
 */
import { Button, Input, InputNumber, Select } from 'antd'
import { type Ref, useEffect, useId, useImperativeHandle, useState } from 'react'
import { useStore } from 'zustand'
import type { QuestionPlugins } from '../../conversation'
import { popups } from '../../shell/popups'
import { Icon } from '../../shell/ui/marks/Icon'
import { FileTile } from '../../shell/ui/things/FileTile'
import { useLoaded } from '../../shell/useLoaded'
import { acceptOf, chooseFiles, type FileRules, tileStateOf, UploadQueue } from '../../uploads'
import type { DialogForm } from '../DialogForm'
import css from '../dialogs.module.css'
import { getStrandCategoryAndStyle, getStrandExamples } from '../pluginsApi'
import { storeReference } from '../storing'
import own from './article.module.css'

export type Article = NonNullable<QuestionPlugins['article']>

/**
 * One reference at most, so a new file takes the place of the old one. The size counts in
 * megabytes, as the message says.
 */
const rules: FileRules = {
  kinds: [{ accept: ['pdf', 'doc', 'docx'], size: 5, tooLarge: '文件大小不能超过5MB!' }],
  count: 1,
  isStrict: true,
}
/**
 * An empty category or style means that the user chose none. It is also the value of the first
 * option in both lists.
 */
const empty: Article = { title: '', content: '', fileId: '', category: '', style: '', expectWordNum: 2000 }

/**
 * The blank option comes first, so a choice can be taken back. While the values are still loading,
 * it is the one option there.
 */
const optionsOf = (values: readonly string[] = []) => [
  { value: '', label: '请选择' },
  ...values.map((value) => ({ value, label: value })),
]

/** An article from the user's own points. */
export function FreeArticle({ ref }: { ref: Ref<DialogForm<Article>> }) {
  const [article, setArticle] = useState(empty)
  const [isAdvanced, setAdvanced] = useState(false)
  // Lives here and not in the settings, which unmount when folded in: a running upload and its
  // file survive that. The initializer makes one queue for the life of the form.
  const [queue] = useState(() => new UploadQueue({ rules, store: storeReference }))
  useEffect(() => () => queue.clear(), [queue])
  const { value: examples = [] } = useLoaded(getStrandExamples)
  // Merges into the latest state, so two changes before the next render don't undo each other.
  const change = (part: Partial<Article>): void => setArticle((now) => ({ ...now, ...part }))

  // Has no dependency list, so the handle is renewed with each render and `getData` sees the
  // current article.
  useImperativeHandle(ref, () => ({
    getData() {
      // A running upload comes first, since the reference has no id yet. After that the queue may
      // have its own reason to refuse.
      const refusal = queue.isUploading ? '文件上传中，请稍等' : queue.refusal()
      // Points made of spaces count as missing. The upload's message wins if both are wrong.
      if (refusal || !article.content.trim()) {
        void popups.message.warning(refusal || '请输入创作要点')
        return undefined
      }
      // The `fileId` in the state stays empty; the real one is taken from the queue at this
      // moment, or is empty without a reference.
      return { ...article, fileId: queue.stored[0] ?? '' }
    },
  }))
  return (
    <>
      <div className={css.field}>
        <Input.TextArea
          autoFocus
          aria-label="创作要点"
          placeholder="请在此输入创作文章的创作要点，比如：创作背景、目的、主题、创作思路等"
          autoSize={{ minRows: 3, maxRows: 4 }}
          maxLength={500}
          showCount
          value={article.content}
          onChange={({ target }) => change({ content: target.value })}
        />
      </div>
      {examples.length > 0 && (
        <div className={own.examples}>
          试试这样问：
          {examples.map(({ example, input }) => (
            <button key={example} type="button" title={example} onClick={() => change({ content: input })}>
              {example}
            </button>
          ))}
        </div>
      )}
      <Button
        type="text"
        className={own.toggle}
        aria-expanded={isAdvanced}
        icon={<Icon name="chevron" size={16} />}
        iconPlacement="end"
        onClick={() => setAdvanced(!isAdvanced)}
      >
        高级功能设置
      </Button>
      {isAdvanced && <Settings article={article} onChange={change} queue={queue} />}
      <div className={css.footer}>
        <Button type="primary" htmlType="submit">
          立即创作
        </Button>
      </div>
    </>
  )
}

interface SettingsProps {
  article: Article
  /**
   * An emptied word count, or 0, isn't reported: select 2000 and delete it, and the article still
   * has 2000.
   */
  onChange: (part: Partial<Article>) => void
  queue: UploadQueue
}

function Settings({ article, onChange, queue }: SettingsProps) {
  // Prefix that ties each label to its field without clashing with ids elsewhere on the page.
  const id = useId()
  const { value: choices } = useLoaded(getStrandCategoryAndStyle)
  // The rules allow one file, so the first is the whole list. Undefined means none was chosen,
  // which also changes the button's wording.
  const [file] = useStore(queue.files)
  // Goes through `replace`, so the same button serves the first file and its successor.
  const choose = async (): Promise<void> => void queue.replace(await chooseFiles({ accept: acceptOf(rules) }))
  return (
    <div className={own.settings}>
      <div>
        <label htmlFor={`${id}-category`}>文案类型</label>
        <Select
          id={`${id}-category`}
          options={optionsOf(choices?.cateList)}
          value={article.category}
          onChange={(category) => onChange({ category })}
        />
      </div>
      <div>
        <label htmlFor={`${id}-style`}>语言风格</label>
        <Select
          id={`${id}-style`}
          options={optionsOf(choices?.styleList)}
          value={article.style}
          onChange={(style) => onChange({ style })}
        />
      </div>
      <div>
        <label htmlFor={`${id}-words`}>字数</label>
        <InputNumber
          id={`${id}-words`}
          style={{ width: '100%' }}
          controls={false}
          min={0}
          max={4000}
          value={article.expectWordNum}
          onChange={(expectWordNum) => expectWordNum && onChange({ expectWordNum })}
        />
      </div>
      <div>
        <span>
          参考素材 <small>* 支持pdf、doc、docx格式，文件大小限制在5M以内</small>
        </span>
        <span className={own.reference}>
          {file && (
            <FileTile
              name={file.name}
              size="上传完成"
              state={tileStateOf(file)}
              onRemove={() => queue.remove(file.id)}
              onRetry={() => queue.retry(file.id)}
            />
          )}
          <Button icon={<Icon name="upload" size={16} />} onClick={() => void choose()}>
            {file ? '重新上传' : '上传文件'}
          </Button>
        </span>
      </div>
    </div>
  )
}
