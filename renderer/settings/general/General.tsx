/*
 * Lays out the everyday desktop settings in four groups and sends their changes to two kinds of
 * keeper. Link opening, font size, running while locked, keeping awake and the proxy go through
 * save from usePreferences, which queues changes and reports a refusal itself, so its callers here
 * need no error handling. Auto-start and the floating ball have hooks of their own and may be
 * missing on a platform, in which case their switches are off and disabled. The help rows open the
 * feedback dialog or move on to the about section.
 */
import { Select, Slider, Switch } from 'antd'
import { lazy, Suspense, useState, type ReactNode } from 'react'
import type { DesktopPreferences } from '../../../shared/channels/preferences'
import { isHarmonyOS, isMissing } from '../../shell/platform'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { Section } from '../../shell/ui/page/Section'
import { Chevron } from '../Chevron'
import type { SectionProps } from '../sections'
import { useClientVersion } from '../useClientVersion'
import css from './General.module.css'
import { useAutoStart, useFloatingBall } from './systemSettings'
import { usePreferences } from './usePreferences'

/**
 * React's lazy expects a default export, so the named one is wrapped as such. The import starts
 * when the dialog is first rendered, not with the settings page.
 */
const FeedbackModal = lazy(async () => ({
  default: (await import('../../account/feedback/FeedbackModal')).FeedbackModal,
}))

const fontMarks = { 1: '小', 2: '默认', 6: '大' }

export function General({ openSection }: SectionProps) {
  const { preferences, save } = usePreferences()
  const version = useClientVersion()
  // Undefined until the dialog is first opened, which keeps it from being loaded at all. After
  // that it switches between true and false, and the dialog stays mounted while closed.
  const [isFeedbackOpen, setFeedbackOpen] = useState<boolean>()

  // K ties the options to the type of the preference: 'runWhileLocked' takes booleans here,
  // 'proxyMode' its own strings. A mismatched option doesn't compile.
  function choice<K extends keyof DesktopPreferences>(
    key: K,
    label: string,
    options: { value: DesktopPreferences[K]; label: string }[],
  ): ReactNode {
    return (
      <Select
        className={css.choice}
        aria-label={label}
        value={preferences[key]}
        options={options}
        onChange={(value) => void save(key, value)}
      />
    )
  }
  return (
    <>
      <Section title="常规">
        <RowGroup>
          <Row
            title="链接打开方式"
            note="设置对话中链接的默认打开策略。"
            end={
              <span title="智能打开：Ondrel链接在客户端打开，其他链接使用默认浏览器">
                {choice('linkOpenMode', '链接打开方式', [
                  { value: 'smart', label: '智能打开' },
                  { value: 'internal', label: '客户端内打开' },
                  { value: 'external', label: '默认浏览器打开' },
                ])}
              </span>
            }
          />
          <Row
            title="字体大小"
            note="调整对话与工作界面的文字大小。"
            end={<FontSize level={preferences.fontSizeLevel} onSave={(level) => save('fontSizeLevel', level)} />}
          />
        </RowGroup>
      </Section>
      <Section title="权限">
        <RowGroup>
          <Row
            title="允许锁屏运行"
            note="锁屏后防止正在执行的任务被系统挂起，合盖或手动休眠仍受系统控制。"
            end={choice('runWhileLocked', '允许锁屏运行', [
              { value: false, label: '关闭' },
              { value: true, label: '开启' },
            ])}
          />
          <Row
            title="运行时防止系统休眠"
            note="执行对话或工作任务时保持电脑唤醒，任务结束后自动恢复。"
            end={
              <Switch
                aria-label="运行时防止系统休眠"
                checked={preferences.keepAwake}
                onChange={(on) => void save('keepAwake', on)}
              />
            }
          />
          <AutoStart />
          <Row
            title="网络代理"
            note="切换会重建客户端网络连接，请在任务和下载完成后操作。"
            end={choice('proxyMode', '网络代理', [
              { value: 'system', label: '跟随系统' },
              { value: 'direct', label: '直接连接' },
            ])}
          />
        </RowGroup>
      </Section>
      <Section title="桌面">
        <RowGroup>
          <FloatingBall />
        </RowGroup>
      </Section>
      <Section title="帮助">
        <RowGroup>
          <Row title="意见反馈" end={<Chevron />} onOpen={() => setFeedbackOpen(true)} />
          <Row title="关于BranticOndrel" end={<Chevron>{`V${version}`}</Chevron>} onOpen={() => openSection('about')} />
        </RowGroup>
      </Section>
      {isFeedbackOpen !== undefined && (
        <Suspense>
          <FeedbackModal visible={isFeedbackOpen} onClose={() => setFeedbackOpen(false)} />
        </Suspense>
      )}
    </>
  )
}

/**
 * The default covers a call without a value. Level 2 reads as the default, level 4 as the fourth
 * step.
 */
const levelName = (level = 2): string => (level === 2 ? '默认' : `第 ${level} 档`)

function FontSize({ level, onSave }: { level: number; onSave: (level: number) => Promise<void> }) {
  /** While the handle is moved, and until that is saved. */
  const [moved, setMoved] = useState<number>()
  // save settles normally even when the host refuses, since usePreferences catches the error. The
  // line after the wait therefore runs in both cases: if a move from 2 to 4 is refused, moved is
  // cleared and the slider falls back to 2.
  const handleComplete = async (wanted: number): Promise<void> => {
    await onSave(wanted)
    // Clears only the value that was just saved. If the handle has gone on to 5 while 4 was being
    // saved, now is 5 and stays, so the handle doesn't jump back under the user's hand.
    setMoved((now) => (now === wanted ? undefined : now))
  }
  return (
    <Slider
      className={css.fontSize}
      min={1}
      max={6}
      marks={fontMarks}
      value={moved ?? level}
      tooltip={{ formatter: levelName }}
      ariaLabelForHandle="字体大小"
      ariaValueTextFormatterForHandle={levelName}
      onChange={setMoved}
      onChangeComplete={(wanted) => void handleComplete(wanted)}
    />
  )
}

function AutoStart() {
  // Until the system has answered, isOn is the value remembered from last time and isKnown is
  // false, so the switch shows a state but can't be changed yet.
  const { isOn, isKnown, change } = useAutoStart()
  const isAbsent = isMissing('autoStart')
  const reason = `${isHarmonyOS() ? '鸿蒙' : '从源代码运行时'}暂不支持开机自动启动`
  return (
    <Row
      title="开机自动启动"
      note={isAbsent ? `${reason}。` : '登录电脑后自动启动BranticOndrel。'}
      end={
        <Switch
          aria-label="开机自动启动"
          title={isAbsent ? reason : undefined}
          checked={isOn && !isAbsent}
          disabled={!isKnown || isAbsent}
          onChange={(on) => void change(on)}
        />
      }
    />
  )
}

function FloatingBall() {
  const { isOn, change } = useFloatingBall()
  // Absence overrides the stored value: the hook counts an unset value as on, and the switch must
  // still show off where there is no ball.
  const isAbsent = isMissing('floatingBall')
  const system = isHarmonyOS() ? '鸿蒙' : '当前桌面（Wayland）'
  return (
    <Row
      title="桌面悬浮球"
      note="在桌面快速唤起Ondrel，继续对话。"
      end={
        <Switch
          aria-label="桌面悬浮球"
          title={isAbsent ? `${system}暂不支持桌面悬浮球` : undefined}
          checked={isOn && !isAbsent}
          disabled={isAbsent}
          onChange={(on) => void change(on)}
        />
      }
    />
  )
}
