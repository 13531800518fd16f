import { useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
import {
  announceMemorySwitches,
  followMemorySwitches,
  loadMemorySwitches,
  memorizeHistoryChatAtom,
  openMemoryChatAtom,
  openMemoryRecommendationsAtom,
  shareMemorySwitches,
} from '../../conversation'
import type { MemorySwitchStatus } from '../../../shared/service/account'
import { tellFailure } from '../../shell/tellFailure'
import { useWindowFocus } from '../useWindowFocus'
import { changeSwitchtEnable } from './memoriesApi'

type Name = keyof MemorySwitchStatus

/** The switches move only when the service says so; every open page then follows. */
export function useMemorySwitches() {
  const enable = useAtomValue(openMemoryChatAtom)
  const chatHistoryEnable = useAtomValue(memorizeHistoryChatAtom)
  const promptEnable = useAtomValue(openMemoryRecommendationsAtom)
  const [changing, setChanging] = useState<Name>()

  const load = (): void => void loadMemorySwitches().catch(() => {}) // what was known last stays
  useEffect(load, [])
  useEffect(followMemorySwitches, [])
  // the service may still tell the old state while a switch is on its way
  useWindowFocus(() => changing || load())

  const change = async (name: Name, wanted: boolean): Promise<void> => {
    if (changing) return
    setChanging(name)
    announceMemorySwitches({ [name]: wanted })
    try {
      await changeSwitchtEnable(name, wanted)
      shareMemorySwitches({ enable, chatHistoryEnable, promptEnable, [name]: wanted })
    } catch (error) {
      announceMemorySwitches()
      tellFailure(error, '设置未保存，请重试')
    } finally {
      setChanging(undefined)
    }
    load() // one may have moved another, or have moved although its answer was lost
  }
  const all: { name: Name; label: string; tip: string; isOn: boolean }[] = [
    { name: 'enable', label: '开启记忆', tip: '开启后，大模型将根据你的偏好进行个性化的回复', isOn: enable },
    {
      name: 'chatHistoryEnable',
      label: '参考历史聊天记录',
      tip: '开启后，大模型将根据你的对话历史实时更新你的偏好',
      isOn: chatHistoryEnable,
    },
    {
      name: 'promptEnable',
      label: '开启快捷指令',
      tip: '开启后，Ondrel将基于场景记忆在首页为你推荐提示词模版',
      isOn: promptEnable,
    },
  ]
  return { switches: all.filter(({ name }) => enable || name !== 'chatHistoryEnable'), change, changing }
}
