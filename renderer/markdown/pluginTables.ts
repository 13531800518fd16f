/** Kinds of fenced blocks that plugins write into answers. */
export const PLUGIN_FENCE_KINDS = [
  'metadata',
  'plugin_debug_param',
  'plugin_debug_response',
  'plugin_cards',
  'plugin_chat_file',
] as const

/** Kinds of fenced blocks that hold a picture or a video. */
export const MEDIA_FENCE_KINDS = [
  'multi_image_url',
  'multi_image_base64',
  'hidream_pic',
  'hidream_video',
  'tool_code_image',
] as const

export const TRANSLATE_LANGUAGES = [
  { value: 'cn', label: '中文' },
  { value: 'en', label: '英语' },
  { value: 'de', label: '德语' },
  { value: 'ru', label: '俄语' },
  { value: 'fr', label: '法语' },
  { value: 'ko', label: '韩语' },
  { value: 'pt', label: '葡萄牙语' },
  { value: 'ja', label: '日语' },
  { value: 'th', label: '泰语' },
  { value: 'es', label: '西班牙语' },
  { value: 'it', label: '意大利语' },
  { value: 'hi', label: '印地语' },
  { value: 'vi', label: '越南语' },
] as const

export const AIBID_PLUGINID = 'plugin-pingbiao-20240407'
export const AIPPT_PLUGINID = 'plugin-xyz-d2cadd33'
export const AIRESUME_PLUGINID = 'plugin-xyz-56667fc9'
export const CHATFILE_PLUGINID = 'plugin-file-20230815'
export const CHESTNUT_PLUGINID = 'plugin-xyz-a2ce8778'
export const CKT_POSTER_PLUGINID = 'plugin-xyz-2018ba0c'
export const EMAIL_PLUGINID = 'plugin-mail-2023102401'
export const INTERVIEW_PLUGINID = 'plugin-interview-2023102401'
export const PROCESSON_PLUGINID = 'plugin-xyz-11308143'
export const TRANSLATE_PLUGINID = 'plugin-trans-2023102401'
export const TREEMIND_PLUGINID = 'plugin-xyz-56d6a65a'
export const STRAND_PLUGINID = 'plugin-strand-2023102401'

/** The plugins that the chat page and the composer treat in a way of their own. */
export const PLUGIN_IDS = Object.freeze({
  AIBID_PLUGINID,
  AIPPT_PLUGINID,
  AIRESUME_PLUGINID,
  CHATFILE_PLUGINID,
  CHESTNUT_PLUGINID,
  CKT_POSTER_PLUGINID,
  EMAIL_PLUGINID,
  INTERVIEW_PLUGINID,
  PROCESSON_PLUGINID,
  TRANSLATE_PLUGINID,
  TREEMIND_PLUGINID,
  STRAND_PLUGINID,
})
