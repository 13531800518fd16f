import { gatherQuestion, type Question, type QuestionPlugins } from '../conversation'

/** What a dialog asks, with what it holds. */
export interface DialogQuestion
  extends
    Omit<QuestionPlugins, 'selected' | 'enabled'>,
    Pick<Question, 'text' | 'pictures' | 'conversationName' | 'failure'> {}

/** As it stands when the dialog's button is pressed. What waits in the composer stays there. */
export function questionOf(pluginId: string, asked: DialogQuestion): Question {
  const { text, pictures, conversationName, failure, ...held } = asked
  const question = gatherQuestion(text)
  const plugins = { selected: [pluginId], enabled: question.plugins?.enabled ?? '', ...held }
  return { ...question, pictures, conversationName, failure, plugins }
}
