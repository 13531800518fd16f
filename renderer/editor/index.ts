export { EditorOverlay, openVedrix } from './overlay/EditorOverlay'
