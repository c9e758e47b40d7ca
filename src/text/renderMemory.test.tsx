// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { c, forgetRendered } from './renderMemory';

beforeAll(() => vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true));
afterAll(() => vi.unstubAllGlobals());

test('a compiled component keeps a text from drawing to drawing, and forgets it with the language', () => {
  let text = 'Settings';
  // The compiler's output for `<b>{t('settings.title')}</b>`.
  function Title() {
    const slots = c(1);
    if (slots[0] === Symbol.for('react.memo_cache_sentinel')) slots[0] = text;
    return <b>{String(slots[0])}</b>;
  }
  const place = document.createElement('div');
  const root = createRoot(place);
  const draw = () => {
    act(() => root.render(<Title />));
    return place.textContent;
  };

  expect(draw()).toBe('Settings');
  text = 'Réglages';
  expect(draw()).toBe('Settings');
  forgetRendered();
  expect(draw()).toBe('Réglages');
  text = 'Einstellungen';
  expect(draw()).toBe('Réglages');
  act(() => root.unmount());
});
