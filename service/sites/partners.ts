/** Neighbouring sites, which the desk's cards and the feature windows open. */
import type { Call } from '../http/Call'
import type { Route } from '../http/routes'
import { send } from '../http/send'
import { escapeHtml, page, prose } from './layout'

type Part = readonly [name: string, text: string]

/**
 * Each text is read by `prose`, so a line break starts a new paragraph and "# " a heading. The
 * first part is also the one shown when the address chooses none.
 */
const RESEARCH: readonly Part[] = [
  [
    '论文写作',
    `先定问题，再定方法，最后才写第一段。
# 示范提纲：共享单车怎样改变了最后一公里
一、引言：通勤的最后一公里为什么难
二、文献综述：停放、调度与骑行安全
三、数据与方法：三座城市十二个月的骑行记录
四、结果：地铁站周边 800 米内，步行减少了四成
五、讨论与不足`,
  ],
  [
    '论文研读',
    `读论文先看图表和结论，再决定要不要读全文。
# 示范笔记：城市树木与夏季气温
问题：行道树能让街道凉快多少？
方法：在四十条街道上，比较有树荫和没有树荫的路段。
结论：树荫下的路面低 11 度，气温低 1.6 度。
存疑：只测了无风的晴天。`,
  ],
  [
    '学术搜索',
    `用两三个关键词开始，再从参考文献往回找。
# 示例结果
《城市树木与夏季气温》，城市气候研究，2024 年
《共享单车的停放与调度》，交通与社会，2023 年
《小学生的阅读时间从哪里来》，教育观察，2025 年`,
  ],
]

const JOBS: readonly Part[] = [
  [
    '简历优化',
    `一条经历写清三件事：做了什么，怎么做的，结果如何。
# 修改前
负责公众号运营。
# 修改后
独立运营两万人的公众号，每周三篇，半年内阅读量增加六成。`,
  ],
  [
    '职业规划',
    `从想过的日子出发，而不是从职位名称出发。
# 三个问题
做什么事的时候，你会忘记时间？
三年后，你想在哪座城市，和什么样的人共事？
离那里还差哪一项能力？从这一项开始。`,
  ],
  [
    '模拟面试',
    `先自己说一遍，再看提示。
# 请用一分钟介绍自己
提示：现在做什么，做成过什么，为什么想来这里。
# 说一次失败的经历
提示：重点放在后来改变了什么。
# 你有什么想问我们的
提示：问团队怎样工作，而不是网上就能查到的事。`,
  ],
]

/**
 * Opens other windows in every way in which such sites do: a link, a page of its own making, an empty page written later.
 * Without `window.`, its buttons would find the document's own `open` and `URL`.
 */
function partner(path: string, title: string, parts: readonly Part[]): Route {
  const answer = (call: Call): void => {
    // Text that is no number gives NaN, which becomes 0. A number outside the list, such as 7 or
    // 1.5, passes here and finds no part, so the next line falls back to the first; `parts` must
    // therefore never be empty.
    const chosen = Number(call.text('active')) || 0
    const [name, text] = parts[chosen] ?? parts[0]!
    // Taken from the address and written into every link below, so that the page still knows the
    // identity after a change of part.
    const identity = { uid: call.text('uid'), sid: call.text('sid') }
    const links = parts.map(([other], index) => {
      // `URLSearchParams` encodes the values, but joins the pairs with a bare `&`; the escaping
      // below is what makes the query fit for an attribute.
      const query = new URLSearchParams({ ...identity, active: String(index) })
      // The chosen part is recognised by its name, not by its index, so two parts of one site must
      // not share a name.
      return other === name ? `<strong>${other}</strong>` : `<a href="?${escapeHtml(query.toString())}">${other}</a>`
    })
    // Both `uid` and `sid` must be non-empty for the page to say that the user is signed in. The
    // first button opens a Blob made of the article alone, without the page's style. The second
    // opens an empty window and writes into it half a second later; `page &&` covers a browser
    // that refused to open one.
    const content = `<p class="soft">${identity.uid && identity.sid ? '已用 Ondrel 账号登录' : '未登录'}</p>
<p>${links.join('　')}</p>
<article><h2>${name}</h2>${prose(text)}</article>
<p><button onclick="window.open(window.URL.createObjectURL(new Blob([document.querySelector('article').outerHTML], { type: 'text/html;charset=utf-8' })))">单独阅读</button>
<button onclick="const page = window.open('about:blank'); setTimeout(() => page && page.document.write(document.querySelector('article').outerHTML), 500)">打印版</button></p>
<p class="soft"><a href="/documents/privacy" target="_blank">隐私政策</a>　本页是本地服务的示例。</p>`
    send(call, 'text/html', page(title, content))
  }
  return { method: 'GET', path, answer }
}

export const partnerSites: Route[] = [partner('research/*', '科研助手', RESEARCH), partner('jobs/*', '求职助手', JOBS)]
