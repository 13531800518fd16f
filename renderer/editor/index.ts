export { EditorOverlay, openVedrix, writeInEditor } from './overlay/EditorOverlay'
