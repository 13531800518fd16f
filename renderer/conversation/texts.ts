/*
 * Holds the conversation's wording in Chinese and English and exports the set for the stored
 * locale. The choice is made once, when the module is loaded, so a later change of locale does not
 * reach texts already imported. The Chinese set defines the shape that the English one must
 * follow.
 */
import { persistedLocale } from '../shell/texts/locale'

const feedbackZh = { title: '你的反馈将帮助我们持续进步', placeholder: '您认为更优答案是什么?' }
/**
 * Shares its title with the feedback texts, so a change there shows in both dialogs; only the
 * placeholder differs.
 */
const praiseZh = { title: feedbackZh.title, placeholder: '您为什么喜欢这条回答' }
const feedbackEn = {
  title: 'Your feedback will help us improve',
  placeholder: 'What do you think is a better answer?',
}
const praiseEn = { title: feedbackEn.title, placeholder: 'Why do you like this answer?' }

/**
 * The type of this object is the contract for the other language: a key added here must be added
 * there too, or type checking fails.
 */
const zh = {
  end: '回答已结束',
  thinkingProblem: '思考中',
  generateAnswer: '答案生成中',
  /** 0 seconds: nobody knows. */
  thoughtFor: (seconds: number): string => (seconds ? `思考完成 （用时${seconds}秒）` : '思考完成'),
  sourcesFound: (count: number): string => `来源：获取到${count}篇资料作为参考`,
  botShare: '分享',
  botFavorite: '收藏',
  feedbackDone: '反馈提交成功！',
  feedbackText: {
    cai: {
      ...feedbackZh,
      reasonList: [
        '生成内容不准确',
        '内容单调缺乏创新性',
        '语义语法存在错误',
        '逻辑不通顺',
        '涉及隐私和安全',
        '内容生成慢',
      ],
    },
    zan: { ...praiseZh, reasonList: ['回答准确且专业', '回答清晰易于理解', '响应速度快'] },
  },
  feedbackTextForImg: {
    cai: {
      ...feedbackZh,
      reasonList: [
        '图片与描述不符',
        '图片清晰度不足',
        '缺乏创新性',
        '细节风格不够丰富',
        '存在隐私和版权问题',
        '内容生成慢',
      ],
    },
    zan: { ...praiseZh, reasonList: ['图像准确，理解到位', '图像美观，栩栩如生', '创意独特，别出心裁'] },
  },
}

/**
 * The compiler demands the same keys, but the reasons are plain string arrays, so a list of
 * another length would pass. The reasons stand in the same order as the Chinese ones.
 */
const en: typeof zh = {
  end: 'The answer has ended',
  thinkingProblem: 'Thinking the Problem',
  generateAnswer: 'answering',
  // For 12 seconds this gives "Processing completed (Time taken: 12 seconds)"; for 0 the bracket
  // is left out.
  thoughtFor: (seconds) => `Processing completed${seconds ? ` (Time taken: ${seconds} seconds)` : ''}`,
  sourcesFound: (count) => `Source: ${count} articles were obtained as references.`,
  botShare: 'Share',
  botFavorite: 'Favorite',
  feedbackDone: 'Feedback submitted successfully!',
  feedbackText: {
    cai: {
      ...feedbackEn,
      reasonList: [
        'The content is inaccurate',
        'The content is dull and unoriginal',
        'There are mistakes in meaning or grammar',
        'The reasoning is unclear',
        'It touches on privacy or safety',
        'It was generated slowly',
      ],
    },
    zan: { ...praiseEn, reasonList: ['Accurate and professional', 'Clear and easy to understand', 'Quick response'] },
  },
  feedbackTextForImg: {
    cai: {
      ...feedbackEn,
      reasonList: [
        "The picture doesn't match the description",
        'The picture is not sharp enough',
        'It lacks originality',
        'Details and style are too plain',
        'There are privacy or copyright problems',
        'It was generated slowly',
      ],
    },
    zan: {
      ...praiseEn,
      reasonList: ['Accurate, well understood', 'Beautiful and lifelike', 'Original and creative'],
    },
  },
}

/**
 * persistedLocale must be one of the two keys, and components get a plain object without
 * subscribing to anything.
 */
export const conversationTexts = { zh, en }[persistedLocale]
