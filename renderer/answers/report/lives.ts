/** What a new life can begin with. */
export const MBTI_SKILLS = [
  { name: '财富', emoji: '💰' },
  { name: '智力', emoji: '🧠' },
  { name: '运气', emoji: '🍀' },
  { name: '体力', emoji: '💪' },
  { name: '执着', emoji: '✊' },
  { name: '疯劲', emoji: '🤪' },
]

/**
 * The picker draws these groups in this order. Each `code` must occur once in all of them, because
 * the chosen `mbti` is compared with every one and a double would show two buttons as pressed.
 * Stored answers are matched by it, too, so a changed code would no longer mark an older choice.
 * TypePicture reads its four capitals one by one, and `color` fills both the group's mark and its
 * figures.
 */
export const MBTI_GROUPS = [
  {
    name: '分析师',
    color: '#D9C0EA',
    types: [
      { code: 'INTJ', name: '建筑师', description: '洞察全局、谋定后动' },
      { code: 'INTP', name: '思想家', description: '逻辑缜密、探索真理' },
      { code: 'ENTJ', name: '指挥官', description: '果断决策、领导全局' },
      { code: 'ENTP', name: '辩论家', description: '思维敏捷、打破常规' },
    ],
  },
  {
    name: '外交官',
    color: '#7EDF9D',
    types: [
      { code: 'INFJ', name: '提倡者', description: '洞见人心、传递信念' },
      { code: 'INFP', name: '调停者', description: '温柔坚韧、守护理想' },
      { code: 'ENFJ', name: '主人公', description: '鼓舞他人、引领成长' },
      { code: 'ENFP', name: '竞选者', description: '热情洋溢、灵感无限' },
    ],
  },
  {
    name: '守护者',
    color: '#65DAE3',
    types: [
      { code: 'ISTJ', name: '物流师', description: '踏实守序、重视责任' },
      { code: 'ISFJ', name: '守卫者', description: '细心体贴、守护他人' },
      { code: 'ESTJ', name: '总经理', description: '务实高效、善于管理' },
      { code: 'ESFJ', name: '执政官', description: '重情重义、维系和谐' },
    ],
  },
  {
    name: '探险者',
    color: '#FFB85A',
    types: [
      { code: 'ISTP', name: '鉴赏家', description: '冷静专注、行动精准' },
      { code: 'ISFP', name: '探险家', description: '感性自由、热爱生活' },
      { code: 'ESTP', name: '企业家', description: '敢于尝试、行动迅速' },
      { code: 'ESFP', name: '表演家', description: '活力四射、热情有趣' },
    ],
  },
]
