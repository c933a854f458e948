import { accounts } from '../accounts'
import { htmlPage, kept, type Functions } from '../engine'

/** The version that an installed app finds; a test sets another one with a POST. */
const version = kept(() => ({ text: '9.72' }))

/** The web client's dashboard: shows for whom and for which account book it was opened. */
const dashboard = () =>
  htmlPage(
    'BI商业',
    `<h3>经营看板</h3><p>用户 <b id="user"></b>，账套 <b id="book"></b></p><div id="bars"></div><script>
const names = ${JSON.stringify(Object.fromEntries(accounts().map((user) => [user.User_Id, user.User_Nick])))}
const query = new URLSearchParams(location.hash.split('?')[1])
user.textContent = names[query.get('Dashboard_user_id')]
book.textContent = query.get('Dashboard_book_name')
for (const [name, share] of [['销售额', 82], ['采购额', 47], ['库存', 64], ['应收款', 31]])
  bars.insertAdjacentHTML('beforeend', '<p>' + name +
    '<span style="display:block;height:14px;border-radius:7px;background:#1890ff;width:' + share + '%"></span></p>')
</script>`,
  )

export const open: Functions = {
  '/web/*': dashboard,
  '/soft/Palvoric.ver'({ method, body }) {
    if (method === 'POST' && typeof body !== 'object') version().text = String(body)
    return new Response(version().text, { headers: { 'content-type': 'text/plain' } })
  },
  '/soft/Palvoric.apk': () =>
    new Response('package', { headers: { 'content-type': 'application/octet-stream' } }),
}
