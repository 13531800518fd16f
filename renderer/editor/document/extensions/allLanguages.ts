/** A module of its own, so that the build keeps these grammars out of what the editor loads at first. */
export { all } from 'lowlight'
