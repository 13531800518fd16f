import '../../shared/bridgeObjects'

export const isHarmonyOS = (): boolean => window.rerovuZuzutopRuntime?.platform === 'openharmony'
