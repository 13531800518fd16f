export { refuseSlides } from './refuseSlides'
export { askPptTemplateType } from './state'
export { GenerationProcess, usePptGenProcessStore, usePptTabStore } from './stores'
