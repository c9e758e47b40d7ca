// @vitest-environment happy-dom
import { act, memo } from 'react';
import { createRoot } from 'react-dom/client';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { LanguageProvider, setCurrentLanguage } from '.';
import { c } from './renderMemory';

beforeAll(() => vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true));
afterAll(() => vi.unstubAllGlobals());

test('a compiled component keeps its text until the language changes, and then renders by itself', async () => {
  let text = 'Settings';
  // The compiler's output for `<b id={id}>{t('settings.title')}</b>`, in short.
  const Title = memo(function Title({ id }: { id: string }) {
    const slots = c(1);
    if (slots[0] === Symbol.for('react.memo_cache_sentinel')) slots[0] = text;
    return <b id={id}>{String(slots[0])}</b>;
  });
  const place = document.createElement('div');
  const root = createRoot(place);
  const render = (id: string) => {
    act(() =>
      root.render(
        <LanguageProvider>
          <Title id={id} />
        </LanguageProvider>,
      ),
    );
    return place.textContent;
  };

  expect(render('first')).toBe('Settings');
  text = 'Réglages';
  expect(render('second')).toBe('Settings');
  await act(async () => setCurrentLanguage('fr'));
  expect(place.textContent).toBe('Réglages');
  text = 'Einstellungen';
  expect(render('third')).toBe('Réglages');
  act(() => root.unmount());
});
