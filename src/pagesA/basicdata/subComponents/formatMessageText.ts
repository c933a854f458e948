const marks: [RegExp, string][] = [
  [/\n/g, '<br>'],
  [/\*\*([^]+?)\*\*/g, '<strong>$1</strong>'],
  [/\*([^]+?)\*/g, '<em>$1</em>'],
  [/~~([^]+?)~~/g, '<del>$1</del>'],
  [/`([^]+?)`/g, '<code>$1</code>'],
]

/** An answer of the assistant as HTML: its few marks become formats, markup in it stays text. */
export function formatMessageText(answer: unknown): string {
  if (typeof answer !== 'string') return '请求失败'
  const escaped = answer.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
  const id = `code-${Date.now()}`
  const blocks = escaped.replace(/```([^]*?)```/g, `<pre><code id="${id}">$1</code></pre>`)
  return marks.reduce((text, [mark, format]) => text.replace(mark, format), blocks)
}
