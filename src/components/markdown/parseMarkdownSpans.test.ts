/*
 * Checks how the text inside a block is split into styled, linked and formula spans. Most cases go
 * through a helper that writes all spans on one line, so that nesting and borders can be read in
 * the expected string. The last test compares whole span objects, because the sketch shows neither
 * the source of a formula nor the full name of a style.
 */
import { expect, test } from 'vitest';
import { parseMarkdownSpans } from './parseMarkdownSpans';

/** Spans on one line: `b{text}` for styles, `text<url>` for links, `$tex$` and `$$tex$$` for formulas. */
function sketch(text: string): string {
  return parseMarkdownSpans(text)
    .map(({ text: shown, styles, url, math }) => {
      // In the template, the first two dollar signs are plain text and the third one opens the
      // placeholder, so a displayed `b` gives `$$b$$`.
      if (math) return math.display ? `$$${math.tex}$$` : `$${math.tex}$`;
      // Styles appear by their first letters in the order in which the span holds them, so `bi{c}`
      // is one span with two styles.
      const styled = styles.length > 0 ? `${styles.map((style) => style[0]).join('')}{${shown}}` : shown;
      return url === null ? styled : `${styled}<${url}>`;
    })
    .join('');
}

test.each([
  ['a **b *c* d** e', 'a b{b }bi{c}b{ d} e'],
  ['***a*** ~~b~~ _c_ __d__', 'bi{a} s{b} i{c} b{d}'],
  ['a * b ** c_d_e ~5 ~/f', 'a * b ** c_d_e ~5 ~/f'],
  ['2*3*4 and 2**3**4', '2*3*4 and 2**3**4'],
  ['**a', '**a'],
  // Between characters that need no spaces, marks beside brackets and quotation marks still count.
  ['中文**重点（注）**后面，**“引号”**也是', '中文b{重点（注）}后面，b{“引号”}也是'],
  ['`a **b**` ``c`d`` `e', 'c{a **b**} c{c`d} `e'],
  ['\\*a\\* \\`b\\` \\\\ &lt;c&gt; &#8364;', '*a* `b` \\ <c> €'],
  ['a\\\nb<br>c<br/>d', 'a\nb\nc\nd'],
])('styles: %j', (text, spans) => expect(sketch(text)).toBe(spans));

// A link whose text changes style becomes several spans with the same URL, which is why `<c>`
// appears twice in the first row.
test.each([
  ['[a **b**](c)', 'a <c>b{b}<c>'],
  ['[a](<b c> "d") [e](f(g)h) [](i)', 'a<b c> e<f(g)h> i<i>'],
  ['[a [b](c) d](e)', '[a b<c> d](e)'],
  ['[a](/b c/d.md) [e](see below)', 'a</b c/d.md> [e](see below)'],
  ['![a](b.png) [![c](d)](e)', 'a<b.png> c<e>'],
  ['![](data:image/png;base64,iVBORw0=)', 'data:image/png;base64<data:image/png;base64,iVBORw0=>'],
  ['[a][b] [c] [ ] a[0]', '[a][b] [c] [ ] a[0]'],
  ['<https://a.b> <me@c.de>', 'https://a.b<https://a.b> me@c.de<mailto:me@c.de>'],
  [
    'See https://a.b/c_d_(e). (www.f.gh)',
    'See https://a.b/c_d_(e)<https://a.b/c_d_(e)>. (www.f.gh<https://www.f.gh>)',
  ],
  ['**https://a.b**，见https://c.d/e看', 'b{https://a.b}<https://a.b>，见https://c.d/e<https://c.d/e>看'],
  [
    'a_b@c.de, git@github.com:x/y, @scope/z@1.2',
    'a_b@c.de<mailto:a_b@c.de>, git@github.com:x/y, @scope/z@1.2',
  ],
])('links: %j', (text, spans) => expect(sketch(text)).toBe(spans));

test.each([
  ['$x$, $a^2 + b$ and \\(c\\)', '$x$, $a^2 + b$ and $c$'],
  ['a $$b$$ c \\[d\\]', 'a $$b$$ c $$d$$'],
  ['$5 and $6, or 5$ and 6$', '$5 and $6, or 5$ and 6$'],
  ['$HOME/$USER, `$a` and $1 or 2$', '$HOME/$USER, c{$a} and $1 or 2$'],
  ['$a and $b$', '$a and $b$'],
])('formulas: %j', (text, spans) => expect(sketch(text)).toBe(spans));

test('a formula keeps its source, and a header cell has a style of its own', () => {
  expect(parseMarkdownSpans('\\( x \\)')).toEqual([
    { styles: [], text: '\\( x \\)', url: null, math: { tex: 'x', display: false } },
  ]);
  expect(parseMarkdownSpans('**a**', true)).toEqual([{ styles: ['semibold'], text: 'a', url: null }]);
});
