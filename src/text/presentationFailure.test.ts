import { expect, test, vi } from 'vitest';
import { setCurrentLanguage, textsReady } from './index';
import { captureUiFailure, PresentationFailure, uiFailureText } from './presentationFailure';

vi.mock('./languageTables', () => ({
  languageTables: { de: async () => ({ i18nFinal: { topUpTitle: 'Aufladen' } }) },
}));

test('a kept failure follows the language; any other stays the text it was', async () => {
  const failure = captureUiFailure(new PresentationFailure('i18nFinal.topUpTitle'));
  const other = captureUiFailure(new Error('disk full'));
  expect(uiFailureText(failure)).toBe('Top up');
  setCurrentLanguage('de');
  await textsReady();
  expect(uiFailureText(failure)).toBe('Aufladen');
  expect(String(failure)).toBe('Aufladen');
  expect(uiFailureText(other)).toBe('disk full');
  expect(captureUiFailure(7)).toBe('7');
});
