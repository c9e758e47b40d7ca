// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { buildDrawingPage, mermaidPageHeight } from './mermaidPage';

test('nothing in a source is read as markup or script', () => {
  const source = 'flowchart TD\n A["</pre><script>alert(1)</script>"] --> B["&amp;"]';
  const page = buildDrawingPage(source, { background: '#000', color: '#fff' }, 'library()', true);
  const { scripts, body } = new DOMParser().parseFromString(page, 'text/html');
  expect(body.querySelector('pre')?.textContent).toBe(source);
  expect([...scripts].filter(({ text }) => text.includes('alert'))).toEqual([]);
});

test.each([
  [{ type: 'dimensions', height: 320 }, 320],
  [{ type: 'dimensions', height: '320' }, null],
  [{ type: 'other', height: 320 }, null],
  ['no json', null],
])('%j reports the height %s', (message, height) => {
  expect(mermaidPageHeight(message)).toBe(height);
});
