// @vitest-environment happy-dom
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { SubmitCard } from './SubmitCard';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
});

const wordsOf = (envelope: object) => {
  const content = JSON.stringify({ v: 1, action: 'go', ...envelope });
  document.body.innerHTML = renderToStaticMarkup(<SubmitCard content={content} />);
  return [...document.querySelectorAll('[dir=auto]')].map(({ textContent }) => textContent);
};

test('a card shows the first eight values and their source, whatever the envelope contains', () => {
  const data = {
    a: null,
    b: 'x',
    c: 1.5,
    d: false,
    e: [1, 2],
    f: '',
    g: 'y'.repeat(200),
    h: ['z'.repeat(200)],
    i: 9,
  };
  const words = wordsOf({ data, source: { kind: 'file', path: { toString: 1 } } });
  expect(words.slice(0, 11)).toEqual([
    'Submitted · go',
    'a',
    '—',
    'b',
    'x',
    'c',
    '1.5',
    'd',
    'false',
    'e',
    '[1,2]',
  ]);
  expect(words).toContain('y'.repeat(200));
  expect(words.find((word) => word?.endsWith('…'))).toHaveLength(121);
  expect(words.slice(-2)).toEqual(['+1', 'From {"toString":1}']);
  expect(wordsOf({ data, source: { kind: 'other' } }).join('')).toMatch(/^{"v":1/);
});
