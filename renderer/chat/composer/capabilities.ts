/** Codes of the capabilities a question can be sent with. Names are stored with conversations, misspelt ones too. */
export const BUTTONS_TYPE: Readonly<Record<string, number>> = {
  usaul_write: 0,
  content_writing: 1,
  ppt_generation: 2,
  chinese_english_translation: 3,
  image_generation: 4,
  text_polishing: 5,
  web_page_summary: 6,
  travel_guide: 7,
  study_plan: 8,
  home_fitness: 9,
  children_education: 10,
  short_video_script: 11,
  creative_advertising_slogan: 12,
  code_generation: 13,
  code_debugging: 14,
  ask_contnet_all: 20,
  ai_search: 21,
  ai_search_deep: 22,
  zq_melvar: 23,
  ai_search_page: 24,
  ondrel_paper: 25,
  general_write: 27,
  answer_question: 28,
  text_translation: 29,
  help_read: 30,
}

export const NO_CAPABILITY = { buttonsName: '', buttonsType: 0 }

/** What the composer begins with when a capability is chosen. */
export const TAB_INPUT_TEMPLATES: Readonly<Record<string, string>> = {
  image_generation: '帮我生成一张图片：',
  text_translation: '请用英文重写以下内容，尽可能保持原有风格，避免直白和生硬：',
}
