/*
 * Compares the whole HTML that `formatMessageText` makes of texts with marks, and of values that
 * are no text.
 */
import { expect, test } from 'vitest'
import { formatMessageText } from './formatMessageText'

// The id of a code block holds the current time, so its digits become 0 before the comparison.
test.each<[string, unknown, string]>([
  ['lines', 'a\n\nb', 'a<br><br>b'],
  ['markup stays text', '<b>x</b> & y', '&lt;b&gt;x&lt;/b&gt; &amp; y'],
  ['each mark', '**a** *b* ~~c~~ `d`', '<strong>a</strong> <em>b</em> <del>c</del> <code>d</code>'],
  ['the shortest stretch', '**a** b **c**', '<strong>a</strong> b <strong>c</strong>'],
  ['over lines', '*a\nb*', '<em>a<br>b</em>'],
  ['a mark without its end', '2 * 3', '2 * 3'],
  ['a block of code', 'x```\na<b\n```', 'x<pre><code id="code-0"><br>a&lt;b<br></code></pre>'],
  ['no text', { list: [] }, '请求失败'],
  ['nothing', undefined, '请求失败'],
])('%s', (_name, answer, html) => expect(formatMessageText(answer).replace(/code-\d+/, 'code-0')).toBe(html))
