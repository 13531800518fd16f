import { Icon } from '../../shell/ui/marks/Icon'
import { Row, RowList } from '../../shell/ui/rows/Row'
import css from './QuestionList.module.css'

interface QuestionListProps {
  label?: string
  questions: readonly { text: string; tag?: string }[]
  /** A press asks at once: an arrow says so. Otherwise the question only goes into the composer. */
  asks?: boolean
  onPick: (index: number) => void
}

/** Questions that the user may take. */
export const QuestionList = ({ label, questions, asks = false, onPick }: QuestionListProps) => (
  <div className={css.questions}>
    <RowList label={label}>
      {questions.map(({ text, tag }, index) => (
        <Row
          key={index}
          title={text}
          end={asks ? <Arrow /> : tag && <span className={css.tag}>{tag}</span>}
          onOpen={() => onPick(index)}
        />
      ))}
    </RowList>
  </div>
)

const Arrow = () => (
  <span className={css.arrow}>
    <Icon name="forward" size={16} />
  </span>
)
