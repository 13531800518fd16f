/** Interface texts that several rooms share. A room's own texts stand in it. */
export const zh = {
  btnOk: '确定',
  btnCancel: '取消',
  submit: '提交',
  plsSelect: '请选择',
  loading: '加载中...',
  added: '添加成功',
  updateDone: '修改成功',
  copyCode: '复制代码',
  formulaTooLarge: '公式太大，显示的是它的源码',
  copyDone: '复制成功，内容由BranticOndrelAI生成',
  serverWrong: '响应超时，请重试',
  networkError: '网络好像出了个小差，可以刷新页面试一下。',
  verifyTip: '请完成验证',
  talkingTip: '对话进行中，请稍后再试',
  newDialog: '新建对话',
}
