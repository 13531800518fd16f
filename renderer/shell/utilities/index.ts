export * from './address'

export * from './dates'

export * from './fileSize'
export * from './loadScript'
export * from './pickRandomCases'
export * from './random'
export * from './takeFocus'
export * from './timing'
export * from './toggled'
