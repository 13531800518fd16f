/*
 * Lists what the assistant can be asked to do with a text and draws two menus from it: one for the
 * whole document, one for the selected text. The scene changes just the first, which gains its
 * scoring entry for a resume. An entry's `type` has to be one of the listed values, so a misspelt
 * one doesn't compile.
 */
import type { IconName } from '../../../shell/ui/marks/Icon'

/** What the assistant can do with a text. The values are those of its requests. */
export const AIRewriteType = {
  TRANSLATE: 'translate',
  REWRITE: 'rewrite',
  POLISH: 'polish',
  GLOBALPOLISH: 'globalpolish',
  SUMMARIZE: 'summarize',
  EXPAND: 'expand',
  CONTINUE: 'continue',
  SEPARATOR: 'separator',
  IMAGE: 'aiImage',
  SCORE: 'score',
} as const
export type AIRewriteType = (typeof AIRewriteType)[keyof typeof AIRewriteType]

export const SceneType = { WRITING: '301', RESUME: '302' } as const
/**
 * A scene may come as a number or a string: 302 and '302' both count. Undefined becomes
 * 'undefined' and doesn't.
 */
export const isResumeScene = (scene?: string | number): boolean => String(scene) === SceneType.RESUME

export interface AIMenuAction {
  type: AIRewriteType
  label: string
  icon: IconName
  description: string
}

/** With the whole document. */
export const getTopBarAIActions = (scene?: string | number): AIMenuAction[] => [
  { type: 'globalpolish', label: '全局润色', icon: 'brush', description: '优化全文表达和语言流畅度' },
  ...(isResumeScene(scene)
    ? [{ type: 'score', label: '综合评分', icon: 'star', description: '请对我的简历进行综合评分和分析' } as const]
    : []),
]

/** With the selected text. */
export const getSelectionAIActions = (): AIMenuAction[] => [
  { type: 'polish', label: '润色', icon: 'brush', description: '优化文本表达和语言流畅度' },
  { type: 'summarize', label: '缩写', icon: 'cut', description: '提取核心要点，简化表达' },
  { type: 'expand', label: '扩写', icon: 'alignJustify', description: '增加细节和深度说明' },
  { type: 'rewrite', label: '问问AI...', icon: 'chat', description: '发送到AI聊天进行自定义重写' },
  { type: 'aiImage', label: 'AI生图', icon: 'picture', description: '根据文本生成图片' },
]
