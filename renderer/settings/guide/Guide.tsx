/*
 * Walks the user through the features one step at a time. The steps are a fixed table and the
 * index current is the sole state: the navigation sets it directly, the footer buttons move it by
 * one, and the primary button on the last step closes the tab instead. A step may bring its own
 * content, as the last one does with the working shortcut settings.
 */
import { Button } from 'antd'
import { type ReactNode, useState } from 'react'
import { ask } from '../../shell/host'
import { Icon, type IconName } from '../../shell/ui/marks/Icon'
import { ShortcutSetting } from '../shortcuts/ShortcutSetting'
import css from './Guide.module.css'

interface Step {
  /**
   * Serves as the React key of the step's button, so it must differ between steps.
   */
  key: string
  stepTitle: string
  headline: string
  text: string
  icon: IconName
  /** In place of the note that the settings show and change the shortcut. */
  extra?: ReactNode
}

/**
 * Worked out once when the module loads, and used only to word the title of the upload step. The
 * pattern names whole Windows tokens, since a bare "win" would also match "Darwin".
 */
const isWindows = /windows|win32|win64|wow32|wow64/i.test(navigator.userAgent)

const steps: readonly Step[] = [
  {
    key: 'quick_open',
    stepTitle: '快捷启动',
    headline: '随时问答，时刻待命',
    text: '快捷键随时唤起，迅速响应',
    icon: 'lightning',
  },
  {
    key: 'sreenshot',
    stepTitle: '截图问答',
    headline: '随时唤起，随心截图',
    text: '支持提问、翻译、提取文字、图片理解',
    icon: 'cut',
  },
  {
    key: 'selectword',
    stepTitle: '划词提问',
    headline: '随时随地，即划即问',
    text: '选中文本即可提问、翻译、收藏...更多技能等你定义',
    icon: 'text',
  },
  {
    key: 'upload',
    stepTitle: isWindows ? '文件上传' : '文档问答',
    headline: '一键上传，轻松解惑',
    text: '本地文件轻松索引、拖拽上传，多端实时同步，畅享问答',
    icon: 'file',
  },
  {
    key: 'setting',
    stepTitle: '偏好设置',
    headline: '定制助手，灵动便捷',
    text: '定制专属快捷键，更便捷的桌面AI助手',
    icon: 'settings',
    extra: (
      <>
        <h3>快捷键设置</h3>
        <ShortcutSetting />
        <p>如有快捷键冲突，可在当前页面设置快捷键</p>
      </>
    ),
  },
]

/**
 * A failure is only logged: the guide remains open and the button can be pressed again.
 */
const closeTab = (): void =>
  void ask('tab:close-active').catch((error: unknown) => console.error('The guide stays open', error))

/** What the application can do, in five steps. */
export function Guide() {
  const [current, setCurrent] = useState(0)
  // The index can't leave the table: the navigation passes indexes of steps, the back button is
  // missing at 0, and the forward button closes the tab at the end.
  const { stepTitle, headline, text, icon, extra } = steps[current]!
  const isLast = current === steps.length - 1
  return (
    <main className={css.guide} aria-label="使用指南">
      <nav aria-label="指南步骤">
        {steps.map((step, index) => (
          <button
            key={step.key}
            type="button"
            aria-current={index === current ? 'step' : undefined}
            onClick={() => setCurrent(index)}
          >
            <span>{String(index + 1).padStart(2, '0')}</span>
            {step.stepTitle}
          </button>
        ))}
      </nav>
      <section aria-live="polite">
        <span className={css.picture}>
          <Icon name={icon} size={56} />
        </span>
        <h1>{stepTitle}</h1>
        <h2>{headline}</h2>
        <p>{text}</p>
        {extra ?? <p>可在设置中查看和调整快捷键。</p>}
      </section>
      <footer>
        {current > 0 && <Button onClick={() => setCurrent(current - 1)}>上一步</Button>}
        <Button
          type="primary"
          icon={<Icon name="forward" size={16} />}
          iconPlacement="end"
          onClick={() => (isLast ? closeTab() : setCurrent(current + 1))}
        >
          {isLast ? '开始使用' : '下一步'}
        </Button>
      </footer>
    </main>
  )
}
