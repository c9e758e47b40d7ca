import { expect, test } from 'vitest';
import { en } from './en';
import { withEnglishFallback } from './withEnglishFallback';

test('a language covers single texts of English, adds its own and leaves the English table alone', () => {
  const before = en.common.cancel;
  const merged = withEnglishFallback({
    common: { cancel: 'Annulla' },
    time: 'una volta',
    extra: { note: 'Nota' },
  });

  expect(merged.common).toEqual({ ...en.common, cancel: 'Annulla' });
  expect(merged.time).toBe('una volta');
  expect(merged.extra).toEqual({ note: 'Nota' });
  expect(merged.settings).toBe(en.settings);
  expect(en.common.cancel).toBe(before);
});
