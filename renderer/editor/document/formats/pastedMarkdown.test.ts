/*
 * Checks looksLikeMarkdown() from both sides: texts that must be taken for Markdown, and code,
 * settings, paths and plain words that must not.
 */
import { expect, test } from 'vitest'
import { looksLikeMarkdown } from './pastedMarkdown'

// One certain form is enough, as in "**重点**是桥。". The last text has 15 lines that aren't blank, and
// its single line of code stays below the limit of a tenth, 1.5.
test.each([
  '# 标题\n\n一段话。',
  '## 安排\n先领马甲，再去桥上。',
  '# 周报\n\n## 进展\n- 一\n- 二',
  '**重点**是桥。',
  '- 买菜\n- 做饭',
  '1. 买菜\n\n2. 做饭',
  '3. **三**\n4. 四',
  '**a** _b_ ==c== ~~d~~',
  '见[说明](https://a.example/x)。',
  '这样运行：\n\n```sh\nnpm start\n```',
  '| 甲 | 乙 |\n| --- | --- |\n| 1 | 2 |',
  'a | b\n--- | ---\n1 | 2',
  '# 表\n<table><tr><td>一</td></tr></table>',
  `### 怎么装\n\n先运行 \`npm ci\`，再看日志。\n\n${'这里是正文，写得很长。\n\n'.repeat(12)}port = 80`,
])('%j is taken for Markdown', (text) => expect(looksLikeMarkdown(text)).toBe(true))

// Some fail by their share of code: of the four lines about ports and hosts two are settings, far
// above 0.4. Others have too few signs: "> 你好" matches one likely form, and two are needed.
test.each([
  '__init__',
  '__init__.py 里有 __all__ 和 *args',
  '\\\\server\\share\\*.txt',
  'C:\\Users\\me\\a_b_c.txt',
  '/usr/local/bin/*',
  'def run(self, *args, **kwargs):\n    # start it\n    return self._run_(*args, **kwargs)',
  '# 端口\nport = 80\n\n# 主机\nhost = a.example',
  '# The port\n\nport: 80\nhosts:\n  - a.example\n  - b.example',
  '- name: web\n  image: nginx\n- name: db\n  image: mysql',
  '# dependencies\n\nnode_modules/\n*.log\n!keep.log',
  '127.0.0.1 localhost\n# 内网\n10.0.0.2 web',
  '#!/bin/sh\n# build\n\ncd /work\nnpm run build -- --all',
  'FROM node:20\n# dependencies\nRUN npm ci\nCOPY . .',
  '## Section\nListen 80\nServerName a.example',
  '/**\n * Adds **two** numbers.\n * - one\n * - two\n */\nfunction add(a, b) {\n  return a + b;\n}',
  'const a = `x` * 2;\nconst b = `y` ** 3;',
  '-- 客户\nSELECT * FROM a WHERE b = 1;\n-- 订单\nSELECT * FROM c;',
  '{\n  "a": "**b**",\n  "c": ["- d"]\n}',
  '第一行\n第二行，2 * 3 * 4 = 24',
  '> 你好',
  '价格 - 说明 - 备注',
  'import os\nimport sys\n\n# 主程序\n\nprint("**好**")',
])('%j stays as it is', (text) => expect(looksLikeMarkdown(text)).toBe(false))
