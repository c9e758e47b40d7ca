import { expect, test } from 'vitest';
import { typesetTex } from './typesetTex';

test('a formula has a drawing, its size, and how far it reaches below the line', async () => {
  const { svg, width, height, depth } = await typesetTex('\\frac{x}{2} \\in \\mathbb{R}', true);
  expect(svg).toMatch(/^<svg [^>]*viewBox="[^"]+"><g [^>]*currentColor.*<path/);
  expect([width > 2, width < 5, height > 1, height < 3, depth > 0.5, depth < height]).not.toContain(false);
});

test('a derivation of many lines is typeset', async () => {
  const line =
    'f(x) &= \\int_0^\\infty \\frac{e^{-t^2} \\sin(tx)}{\\sqrt{1 + t^2}} \\, dt + \\sum_{k=1}^n a_k x^k \\\\';
  const { height } = await typesetTex(`\\begin{aligned}${line.repeat(40)}\\end{aligned}`, true);
  expect(height).toBeGreaterThan(100);
});

test.each([
  ['a link', '\\mmlToken{mi}[href="javascript:alert(1)" style="background:url(//evil)"]{x}'],
  ['a colour that loads', '\\color{url(//evil#a)}{x}'],
  ['markup in a text', '\\text{<img src=x onerror=alert(1)>é</text><script>}'],
])('%s draws, and does nothing else', async (_, tex) => {
  const { svg } = await typesetTex(tex, false);
  expect(svg).toMatch(/<(path|text)/);
  expect(svg).not.toMatch(/<(?!\/?(svg|g|path|rect|text)\b)|href|style=|evil#|url|onerror="/);
});

test.each([
  ['an unknown command', '\\nosuch'],
  ['links, loading and definitions', '\\href{https://x.example}{x}'],
  ['loading', '\\require{html}'],
  ['definitions', '\\def\\a{\\a\\a}\\a'],
  ['a formula that ends early', '\\frac{1}'],
  ['more symbols than can be typeset in time', 'x+'.repeat(2000)],
  ['a formula higher than any screen', '\\rule{1em}{3000em}'],
  ['deep nesting', `${'\\left('.repeat(40)}x${'\\right)'.repeat(40)}`],
])('%s is refused', async (_, tex) => {
  await expect(typesetTex(tex, true)).rejects.toBeDefined();
});

test('what one formula defines does not reach the next', async () => {
  const plain = await typesetTex('\\sin x', false);
  await typesetTex('\\DeclareMathOperator{\\sin}{other} \\sin x \\label{a}\\tag{1}', false);
  expect(await typesetTex('\\sin x', false)).toEqual(plain);
  await expect(typesetTex('x \\label{a}\\tag{1}', false)).resolves.toBeDefined();
});
