// @vitest-environment happy-dom
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { CountBadge } from './CountBadge';

vi.hoisted(() => Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } }));

test('a badge counts up to 99 and is hidden at 0', () => {
  const shown = [0, 99, 100].map((count) => renderToStaticMarkup(<CountBadge count={count} urgent />));
  expect(shown.map((markup) => markup.replace(/<[^>]*>/g, ''))).toEqual(['', '99', '99+']);
});
