/**
 * Passages of answers as language models write them, with what a person reads there. Signs in them look like markup and
 * often are none.
 */
export interface RealAnswer {
  /** What the passages of its kind have in common. */
  kind: string
  text: string
  /**
   * What is to be read: the text without its markup, formulas between dollar signs, "•" and numbers before the points of
   * lists, marks of sources as "[1]", raised signs behind "^" and lowered ones behind "_". Blanks and line ends don't count.
   */
  shown: string
  /** The formulas, links, headings, and words in bold, italics or struck out, from top to bottom. */
  marked: string[]
}

const raw = String.raw

type Passage = [text: string, shown?: string, marked?: string[]]

/** What is shown is left out where it is the text as it came. */
const answers: Record<string, Passage[]> = {
  'percent signs in formulas': [
    ['得分率是 $20%$，不是 $15%$。', undefined, ['$20%$', '$15%$']],
    [raw`$$200 \times 15% = 30$$`, undefined, [raw`$$200 \times 15% = 30$$`]],
    [
      raw`增长了 \(12.5%\)，即 $\frac{9}{72} \times 100\%$。`,
      raw`增长了 $12.5%$，即 $\frac{9}{72} \times 100\%$。`,
      ['$12.5%$', raw`$\frac{9}{72} \times 100\%$`],
    ],
  ],

  'numbers of lists': [
    ['3. B\n7. D\n12. A'],
    [
      '1. C\n2. A\n\n**二、填空**\n\n11. 北京\n13. 上海\n14. 广州',
      '1. C 2. A 二、填空 11. 北京 13. 上海 14. 广州',
      ['二、填空'],
    ],
    ['- 选择题\n  5. A\n  8. C\n- 判断题\n  2. 对\n  1. 错', '• 选择题 5. A 8. C • 判断题 2. 对 1. 错'],
    ['10. ten\n9. nine\n8. eight\n\n§ 433 BGB:\n\n433. Pflichten\n435. Mangel'],
    ['1978. 改革开放开始。\n2001. 加入世贸组织。\n2008. 北京奥运会。'],
    ['1. 甲\n1. 乙\n1. 丙', '1. 甲 2. 乙 3. 丙'],
    [Array.from({ length: 45 }, (_, n) => `${n * 2 + 1}. 第${n}题选 C`).join('\n')],
    ['1. [x] 第一步\n3. [ ] 第三步', '1. ☑ 第一步 3. ☐ 第三步'],
    ['<ol start="5"><li>甲</li><li value="9">乙</li></ol>', '5. 甲 9. 乙'],
    ['1. 安装\n```bash\necho $((2**10))\n```\n2. 运行\n4. 检查', '1. 安装 echo $((2**10)) 2. 运行 4. 检查'],
    ['1-5: ABCDA  6-10: BBDCA\n21.(1) 略  (2) x>3'],
    ['今天是 2024. 5. 1，她出生于\n1990.'],
  ],

  'powers and products': [
    ['2**10 等于 1024，3**2 等于 9'],
    ['面积 = 长*宽，体积 = 长*宽*高'],
    ['长方体的体积：长*宽*高，即 3*4*5=60。总价=单价*数量*折扣，上下底之和*高*0.5。'],
    ['总价=单价*qty*折扣，得分=行为*次数*权重'],
    ['梯形面积 =（上底+下底）*高/2，其中（上底+下底）*高是平行四边形的面积。'],
    ['(x+1)**2 - (x-1)**2 = 4*x'],
    ['(a)*(b)*(c) 与 a*b*c 相同，3*5=15，所以 15/3*2=10。'],
    ['计算 2**3**2 时先算 3**2；x**=2，y**=3。'],
    ['**结论：**x**2 在 **x=0** 处最小', '结论：x**2 在 x=0 处最小', ['结论：', 'x=0']],
    ['**S = 长*宽**，**E = m*c**2**', 'S = 长*宽，E = m*c**2', ['S = 长*宽', 'E = m*c**2']],
    ['力矩的单位是 N*m，G = 6.674*10^-11 N*m^2/kg^2，F = G*M*m/r**2，动能 E = m*v**2/2。'],
    ['A = P*(1+r)**n = 10000*(1.03)**5 ≈ 11592.74 元，成绩 = 平时分*30%+期末分*70%'],
    ['x**0.5 是平方根，O(n*log(n)) 比 O(n**2) 快，[0]*5=[0,0,0,0,0]'],
    ['FV=本金*(1+利率)**5，PV=终值/(1+利率)**5，而 10**-3 和 10**-6 小于 1'],
    ['即质量*g*高度=mgh，单价*qty*折扣=总价。'],
    ['价格约 5~~10 元，运费 20~~30 元'],
  ],

  emphasis: [
    ['这是*重点*内容，*请勿*迟到', '这是重点内容，请勿迟到', ['重点', '请勿']],
    [
      'F=ma，其中*F*为合力，请*务必*记住；这里的*s*表示路程。',
      'F=ma，其中F为合力，请务必记住；这里的s表示路程。',
      ['F', '务必', 's'],
    ],
    [
      '参见*Nature*杂志，他读了*The Great Gatsby*和*1984*，评分=4.5。',
      '参见Nature杂志，他读了The Great Gatsby和1984，评分=4.5。',
      ['Nature', 'The Great Gatsby', '1984'],
    ],
    [
      'C++ 有*静态*类型，6/30 前*全天*开放，A/B 测试*每周*进行',
      'C++ 有静态类型，6/30 前全天开放，A/B 测试每周进行',
      ['静态', '全天', '每周'],
    ],
    ['Top**10**榜单，共**3**个，长**5**m，宽**6**m', 'Top10榜单，共3个，长5m，宽6m', ['10', '3', '5', '6']],
    ['(1)**C** (2)**D**；（3）**5**；（4）**6**', '(1)C (2)D；（3）5；（4）6', ['C', 'D', '5', '6']],
    ['选 **B**。因为 **A**、**C** 错，**D**（略）。', '选 B。因为 A、C 错，D（略）。', ['B', 'A', 'C', 'D']],
    ['1.**优点**/**缺点**：*One.* *Two.*', '1.优点/缺点：One. Two.', ['优点', '缺点', 'One.', 'Two.']],
    ['原价~~199~~99元，***2024年***很重要', '原价19999元，2024年很重要', ['199', '2024年', '2024年']],
    ['力*F*等于质量*m*乘以加速度*a*，即*F*=*ma*', '力F等于质量m乘以加速度a，即F=ma', ['F', 'm', 'a', 'F', 'ma']],
    ['结果*不唯一*——角*θ*等于*α*，即*θ*=60°', '结果不唯一——角θ等于α，即θ=60°', ['不唯一', 'θ', 'α', 'θ']],
    ['**/help** 显示帮助，__init__ 与 __重点__', '/help 显示帮助，__init__ 与 重点', ['/help', '重点']],
    [
      '_First (see below)._ A _very_ long _day_.',
      'First (see below). A very long day.',
      ['First (see below).', 'very', 'day'],
    ],
    [
      '他是*《红楼梦》*的作者；参见*Nature*（2023）。',
      '他是《红楼梦》的作者；参见Nature（2023）。',
      ['《红楼梦》', 'Nature'],
    ],
  ],

  'stars and lines that stand for something': [
    ['客服会从 138****5678 或 139****1234 打来，证件号 110101********1234。'],
    ['获奖：张*明、李*华、王**、赵**。尾号为***1234的卡和***5678的卡。'],
    ['鸡蛋*2、牛奶*1箱，每天深蹲15次*3组，俯卧撑10次*3组'],
    ['价格*, 运费*, 税；删除 src/*, dist/* 和 lib/*。'],
    ['系数为 0.52*，0.31*，均显著。\n*p<0.05，**p<0.01，***p<0.001'],
    ['*注：本表截至2024年6月，*号表示估计值。'],
    ['使用 A*算法 和 IDA*算法，住 5*酒店 或 4*酒店'],
    ['____是首都，____是最大的城市。\n(____)和(____)；____，____。'],
    ['"___ is the capital of ___." Fill in: ___, ___ and ___.'],
    ['入口是 __init__.py，脚本以 if __name__ == "__main__" 开头，宏有 __FILE__ 与 __LINE__。'],
    ['def f(*args, **kwargs) 中 *args 收集位置参数，**kwargs 收集关键字参数；调用时写 f(*a, **b)。'],
    ['调用 f(**opts)，再调用 g(**opts)。'],
    ['把 src/**/*.ts 和 test/**/*.ts 都删掉，再执行 cp *.{js,css} dist/*'],
    ['放行 192.168.*.* 和 10.0.*.* 两个网段，以及 *.example.test、*.example.org'],
    ['* * * * * /usr/bin/backup.sh\n\n每 5 分钟：*/5 * * * * /ping.sh'],
  ],

  tables: [
    ['| 名称 | 记号 | 值 |\n|---|---|---|\n| 绝对值 | $|x|$ | 3 |', '名称 记号 值 绝对值 $|x|$ 3', ['$|x|$']],
    [
      '| 运算 | 写法 |\n|---|---|\n| 或 | `a || b` |\n| 管道 | `ps | grep node` |',
      '运算 写法 或 a || b 管道 ps | grep node',
    ],
    [
      '| 运算 | 名称 | 例 |\n|---|---|---|\n| || | 或 | a || b |\n| ** | 幂 | 2**3 |',
      '运算 名称 例 || 或 a || b ** 幂 2**3',
    ],
    ['| 便宜 | 贵 |\n|---|---|\n| $5 | $6 |', '便宜 贵 $5 $6'],
    ['| 城市 | 人口 |\n|---|---|\n| 北京 | 2184 | 含郊区 |\n| 上海 | 2475 |', '城市 人口 北京 2184 含郊区 上海 2475'],
    ['| $|a|$ | $|b|$ |\n|---|---|\n| 1 | 2 |', '$|a|$ $|b|$ 1 2', ['$|a|$', '$|b|$']],
    [
      '1. 数据如下：\n| 月份 | 销量 |\n|---|---|\n| 1月 | 320 |\n2. 分析如下',
      '1. 数据如下： 月份 销量 1月 320 2. 分析如下',
    ],
    ['- 一季度\n  - 明细：\n| 月份 | 销量 |\n|:--|--:|\n| 1月 | 320 |', '• 一季度 • 明细： 月份 销量 1月 320'],
    ['| 标签 | 用途 |\n|---|---|\n| <b> | 粗体 |\n| <table> | 表格 |', '标签 用途 <b> 粗体 <table> 表格'],
    [
      '| 年份 | 营收 | 增速 |\n|--|--|--|\n| 2022 | $1.5亿 | +25% |\n| 2023 | $1.2亿~$1.3亿 | **-20%** |',
      '年份 营收 增速 2022 $1.5亿 +25% 2023 $1.2亿~$1.3亿 -20%',
      ['-20%'],
    ],
  ],

  references: [
    ['[答案]: C\n[解析]: 略'],
    ['[1]: https://a.test/report\n[2]: https://b.test'],
    ['人口为450[1]。\n\n[1]: https://a.test/report', '人口为450[1]。', ['[1]']],
    [
      '半径约 6371 千米[1][2]，周长约 40075 千米[3]。\n\n[1]: https://a.test "NASA"\n[2]: https://b.test\n[3]: 《地理学导论》第12页',
      '半径约 6371 千米[1][2]，周长约 40075 千米[3]。 [3]: 《地理学导论》第12页',
      ['[1]', '[2]'],
    ],
    ['增长到 2,300[2](https://b.test) 人', '增长到 2,300[2] 人', ['[2]']],
    ['[文档]: https://a.test/docs\n\n详见[文档]。', '[文档]: https://a.test/docs 详见文档。', ['文档']],
    ['见[官网](www.a.test)', '见官网', ['官网']],
    ['[//]: # (内部备注)\n\n正文', '正文'],
    ['[2024-05-01]: 上线\n\n[INFO]: started'],
    ['第一题[必做](10分)，第二题[选做](5分)，见[图1](图片地址)'],
    ['沉淀是 [Cu(NH3)4](OH)2，见 a[0](1) 和 a[1][2]=5，区间 [0,1](含端点)。'],
    ['第12条规定，期限为30[^1^]天。', '第12条规定，期限为30[1]天。'],
    [raw`如文献\[12\]所述，共450\[3\]人。`, '如文献[12]所述，共450[3]人。'],
  ],

  'dollar signs': [
    ['EBITDA rose from $1.2M to $3.4M; EPS was $2.31 vs. $1.98.'],
    ['在 C2 输入 =B2/$B$10，再填到 =SUM($A:$A) 和 =VLOOKUP($A2,$D$2:$F$100,3,0)。'],
    ['It costs $5 and $6, or between $7–$8.\n5$ to 10$, or 20$/month'],
    ['NPV = -$1,000 + $500/(1+10%)^1 + $700/(1+10%)^2 = $33.06'],
    ['US$100 到 US$200，约合 HK$780；“$5”“$6”；($8)'],
    ['票价$20，学生票$10，设$x$为人数', undefined, ['$x$']],
    ['设$x$为未知数，CO$_2$ 占 10$^{-3}$，取 $n$th 项', undefined, ['$x$', '$_2$', '$^{-3}$', '$n$']],
    [raw`用 3$\times$3 的卷积核，则$\angle B=$60°，$3+5=$____`, undefined, [raw`$\times$`, raw`$\angle B=$`, '$3+5=$']],
    ['则2$x$+3=7，即5$m/s$=18$km/h$；20$/month or 15$', undefined, ['$x$', '$m/s$', '$km/h$']],
    ['$5! = 120$，$x = 1; y = 2$。Only $5! Last week it was $6.', undefined, ['$5! = 120$', '$x = 1; y = 2$']],
    ['export PATH=$HOME/bin:$PATH && echo $USER@$HOST ${name} $1 $$'],
    ['if $a+$b 大于 $c，则 foreach ($items as $item)；$("#id").val(); $(".a").hide()'],
    ['He paid $5 for $x$ apples, so $x=3$ ($3 per item).', undefined, ['$x$', '$x=3$']],
    ['Price range: $$ to $$$, deposit $ 5 or $ 6'],
  ],

  'tags that are spoken of': [
    ['标题用 <h1> 标签，段落用 <p> 标签'],
    ['把列表放进 <ul> 和 </ul> 之间，插图用 <img>，粗体用 <b>…</b>。'],
    ['git clone <source> <target>\nssh <username>@host'],
    ['如果 a<b and c>d 成立，List<a> x; Option<i> y;'],
    [
      '按 <kbd>Ctrl</kbd> 和 <b>C</b>，水是 H<sub>2</sub>O，共 10<sup>8</sup> 个<br>完',
      '按 Ctrl 和 C，水是 H_2O，共 10^8 个 完',
      ['C'],
    ],
    ['- <header>：页眉\n- <ul> 无序列表\n- <h1> - <h6>：标题', '• <header>：页眉 • <ul> 无序列表 • <h1> - <h6>：标题'],
    [
      '| 框架 | 用途 |\n|---|---|\n| Vue | 用于构建界面<br>用于单页应用<br>是开源的<br>标签简单 |',
      '框架 用途 Vue 用于构建界面 用于单页应用 是开源的 标签简单',
    ],
    ['<div> 是块级元素，<span> 是行内元素；<a href="https://x.test"> 定义链接，</a> 结束。'],
    ['空段落写作 <p></p>，用 <br> 标签换行。'],
  ],

  'sums and comparisons': [
    ['128\n+ 35\n-----\n163', '128 + 35 --- 163'],
    ['  12\nx  3\n----\n  36', '12 x 3 --- 36'],
    ['500\n- 120\n= 380'],
    ['500\n- 120\n- 80\n= 300'],
    ['3+5\n=\n8'],
    ['- 5\n- 6', '• 5 • 6'],
    ['- >90 分：优秀\n- > 60 分：及格\n- <60 分：不及格', '• >90 分：优秀 • > 60 分：及格 • <60 分：不及格'],
    ['>=90 优秀\n>=60 及格'],
  ],

  'indented lines': [
    [
      '王经理：\n\n    您好！请于**3月5日**前回复。\n    附件是合同。\n\n        李华',
      '王经理： 您好！请于3月5日前回复。 附件是合同。 李华',
      ['3月5日'],
    ],
    ['删除旧文件：\n\n    # 从**所有**文件夹\n    rm **/*.bak'],
    ['输出：\n\n    print("**你好**")\n\n    <p>你好</p>'],
  ],

  'formulas that can not be drawn': [
    [raw`由 $\foo{x}+1$ 得 5`],
    [raw`$$\unbekannt{12}$$`],
    [raw`电话匹配 \(\d{3}\) \d{4}`],
  ],

  chemistry: [
    [raw`点燃：$\ce{2H2 + O2 ->[点燃] 2H2O}$`, undefined, [raw`$\ce{2H2 + O2 ->[点燃] 2H2O}$`]],
    [raw`$$\ce{Ba^2+ + SO4^2- -> BaSO4 v}$$`, undefined, [raw`$$\ce{Ba^2+ + SO4^2- -> BaSO4 v}$$`]],
  ],

  'patterns and folders': [
    [raw`邮箱：^\w+([-+.]\w+)*@\w+([-.]\w+)*\.\w+$，手机号：^1[3-9]\d{9}$`],
    ["grep -E '^[A-Z]+_[0-9]*$' a.txt | awk '{print $1, $2}' > out_$(date +%F).txt; [^0-9]*x* matches"],
    [raw`文件在 \\server\share\2024 和 D:\.config\_old\*.bak，日志在 /var/log/access_*.log`],
    [
      'From: 张三 <zhang@mail.test>\nDate: 2024-05-01\nSubject: [通知] 会议',
      'From: 张三 zhang@mail.test Date: 2024-05-01 Subject: [通知] 会议',
      ['zhang@mail.test'],
    ],
  ],
}

export const REAL_ANSWERS: RealAnswer[] = Object.entries(answers).flatMap(([kind, passages]) =>
  passages.map(([text, shown = text, marked = []]) => ({ kind, text, shown, marked })),
)
