import type { RefusalRule } from '../conversation'

/** What a question that makes slides needs, and can't use. */
export const refuseSlides: RefusalRule = ({ capability, files = [], slideTemplate, agent }) => {
  if (capability !== 'ppt_generation') return undefined
  if (/pptx?$/.test(files[0]?.fileName ?? '')) return '暂不支持添加PPT文件作为参考，请删除后重试'
  return slideTemplate || agent?.channel === 'palloraBot' ? undefined : '请选择ppt模板后再点发送'
}
