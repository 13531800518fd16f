const BASIC = '000000ffffffff000000ff000000ffffff00ff00ff00ffff'
const OTHERS =
  '800000008000000080808000800080008080c0c0c08080809999ff993366ffffccccffff660066ff80800066ccccccff000080ff00ffffff0000ffff8000808000000080800000ff00ccffccffffccffccffff9999ccffff99cccc99ffffcc993366ff33cccc99cc00ffcc00ff9900ff6600666699969696003366339966003300333300993300993366333399333333'

/** The colours that workbooks count, where they don't bring their own: the basic ones come twice. */
export const PALETTE: readonly string[] = (BASIC + BASIC + OTHERS).match(/.{6}/g)!.map((color) => `#${color}`)
