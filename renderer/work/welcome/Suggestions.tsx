/*
 * Loads the task categories once on mounting and shows one category at a time: a row of chips to
 * switch it, and cards with cases drawn at random from it. The parent holds the load state and the
 * choice; a card turns its case into a text and perhaps a file, and hands both to onPick. While
 * nothing is loaded, and after a failure, nothing is drawn.
 */
import { useEffect, useState } from 'react'
import type { TaskCase } from '../../../shared/service/taskAssistant'
import { Card } from '../../shell/ui/page/Card'
import { Chips } from '../../shell/ui/page/Chips'
import { KindDrawing } from '../../shell/ui/things/KindDrawing'
import { useRetryOnline } from '../../shell/useRetryOnline'
import { pickRandomCases } from '../../shell/utilities'
import { fetchTaskCategories, questionOf, type TaskCategory } from '../taskCategories'
import type { SuggestedFile } from '../WorkComposer'
import css from './Suggestions.module.css'
import { kindNames, kindOf } from './taskKinds'

/** The first suggestions are of this kind. */
const GENERAL = '通用'

interface Choice {
  categoryId: TaskCategory['id'] | undefined
  cases: TaskCase[]
}

/**
 * Draws anew on each call, so it runs on loading and on a chip's change, not while rendering:
 * otherwise the cards would change with every render. Cases without a question are dropped, since
 * their card would be blank.
 */
const choose = (category: TaskCategory | undefined): Choice => ({
  categoryId: category?.id,
  cases: pickRandomCases(category?.cases.filter(questionOf) ?? []),
})

/** Tasks to begin with; a click puts one into the composer. Without them the screen is whole. */
export function Suggestions({ onPick }: { onPick: (text: string, file?: SuggestedFile) => void }) {
  const [categories, setCategories] = useState<TaskCategory[]>([])
  const [{ categoryId, cases }, setChoice] = useState<Choice>(() => choose(undefined))
  const [isMissing, setMissing] = useState(false)
  // Setting the flag back to false is what starts another load, because the effect depends on it.
  useRetryOnline(isMissing, () => setMissing(false))
  useEffect(() => {
    if (isMissing) return
    let isShown = true
    const take = (loaded: TaskCategory[]): void => {
      if (!isShown) return
      setCategories(loaded)
      // An empty list ends in choose(undefined), which gives no category and no cases.
      setChoice(choose(loaded.find(({ categoryName }) => categoryName === GENERAL) ?? loaded[0]))
    }
    fetchTaskCategories().then(take, (error: unknown) => {
      console.warn('There are no suggestions', error)
      if (isShown) setMissing(true)
    })
    return () => void (isShown = false)
  }, [isMissing])

  if (categories.length === 0) return null
  return (
    <section aria-label="推荐任务" className={css.suggestions}>
      <Chips
        label="任务分类"
        options={categories.map(({ id, categoryName }) => ({ value: id, label: categoryName }))}
        value={categoryId}
        onChange={(id) => setChoice(choose(categories.find((category) => category.id === id)))}
      />
      <div className={css.cases}>
        {cases.map((one) => (
          <Suggestion key={one.id} suggested={one} onPick={onPick} />
        ))}
      </div>
    </section>
  )
}

interface SuggestionProps {
  suggested: TaskCase
  onPick: (text: string, file?: SuggestedFile) => void
}

function Suggestion({ suggested, onPick }: SuggestionProps) {
  const { attachmentUrl, attachmentName } = suggested
  const question = questionOf(suggested)
  const kind = kindOf(question)
  // A file needs both address and name; with one of them alone, only the text is handed on.
  const file = attachmentUrl && attachmentName ? { name: attachmentName, address: attachmentUrl } : undefined
  return (
    <Card className={css.case} picture={<KindDrawing kind={kind} />} onPress={() => onPick(question, file)}>
      <span className={question.includes('，') ? css.phrases : css.question}>{question}</span>
      <small>{file ? `附 ${file.name}` : kindNames[kind]}</small>
    </Card>
  )
}
