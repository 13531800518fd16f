/** Agents and AI characters. */
import { useAtomValue } from 'jotai'
import { create } from 'zustand'
import { persist } from 'zustand/middleware'
import type { AgentDetails } from '../../shared/service/agents'
import type { CharacterDetails, NicknameRecord } from '../../shared/service/characters'
import type { Id } from '../../shared/service/endpoint'
import { isBotMode } from './state'

interface BotStore {
  /** The category selected in the agent center. */
  curBotType: Id
  botTypeList: { key: Id; name: string }[]
  /** Banners that the user has closed. */
  bannerStatusMap: Record<string, 1>
  botCenterActivityButton: boolean
  /** The agent of the open conversation. */
  botDetailInfo: AgentDetails | null
  setCurBotType: (curBotType: Id) => void
  setBotTypeList: (botTypeList: BotStore['botTypeList']) => void
  setBannerStatusMap: (bannerStatusMap: Record<string, 1>) => void
  setBotDetailInfo: (botDetailInfo: AgentDetails | null) => void
}

export const createPersistentBotStore = () =>
  create<BotStore>()(
    persist(
      (set) => ({
        curBotType: 1,
        botTypeList: [],
        bannerStatusMap: {},
        botCenterActivityButton: true,
        botDetailInfo: null,
        setCurBotType: (curBotType) => set({ curBotType }),
        setBotTypeList: (botTypeList) => set({ botTypeList }),
        setBannerStatusMap: (bannerStatusMap) => set({ bannerStatusMap }),
        setBotDetailInfo: (botDetailInfo) => set({ botDetailInfo }),
      }),
      {
        name: 'bot-state-storage',
        partialize: ({ curBotType, botTypeList, bannerStatusMap, botCenterActivityButton }) => ({
          curBotType,
          botTypeList,
          bannerStatusMap,
          botCenterActivityButton,
        }),
      },
    ),
  )

export const useBotStore = createPersistentBotStore()

interface AiCharacterStore {
  /** The open conversation is with an AI character. */
  isAiMode: boolean
  personalityId: Id
  personalityDetail: Partial<CharacterDetails>
  /** Until it is known there is none. */
  personalityNickname: NicknameRecord | null
  /** A group conversation with characters is being created. */
  createGroupFlag: boolean
  /** The popular character that the user came from. */
  isHotEnter: { item: Record<string, unknown>; flag: boolean }
  setIsAiMode: (isAiMode: boolean) => void
  setPersonalityId: (personalityId: Id) => void
  setPersonalityDetail: (personalityDetail: Partial<CharacterDetails>) => void
  setPersonalityNickname: (personalityNickname: AiCharacterStore['personalityNickname']) => void
  setCreateGroupFlag: (createGroupFlag: boolean) => void
}

export const useAiCharacterStore = create<AiCharacterStore>()((set) => ({
  isAiMode: false,
  personalityId: '',
  personalityDetail: {},
  personalityNickname: null,
  createGroupFlag: false,
  isHotEnter: { item: {}, flag: false },
  setIsAiMode: (isAiMode) => set({ isAiMode }),
  setPersonalityId: (personalityId) => set({ personalityId }),
  setPersonalityDetail: (personalityDetail) => set({ personalityDetail }),
  setPersonalityNickname: (personalityNickname) => set({ personalityNickname }),
  setCreateGroupFlag: (createGroupFlag) => set({ createGroupFlag }),
}))

interface NormalChatInfoStore {
  /** The general conversation that led to the open agent conversation. */
  normalChatInfo: Record<string, unknown>
  setNormalChatInfo: (normalChatInfo: Record<string, unknown>) => void
}

export const useNormalChatInfoStore = create<NormalChatInfoStore>()((set) => ({
  normalChatInfo: {},
  setNormalChatInfo: (normalChatInfo) => set({ normalChatInfo }),
}))

/** Who answers in the open conversation, if it is an agent or a character. */
export function useCompanionName(): string {
  const isWithAgent = useAtomValue(isBotMode)
  const agent = useBotStore(({ botDetailInfo }) => botDetailInfo?.bot_name)
  const character = useAiCharacterStore(({ isAiMode, personalityDetail }) => isAiMode && personalityDetail.agent_name)
  return character || (isWithAgent && agent) || ''
}
