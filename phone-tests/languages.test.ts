/** A phone loads the texts of its language late, which has to be done before the first screen. */
import { expect, jest, test } from '@jest/globals';
import { within } from '@testing-library/react-native/pure';
import { find, startApp } from './support/phone';

jest.mock('expo-localization', () => ({
  ...jest.requireActual<object>('expo-localization'),
  getLocales: () => [{ languageTag: 'de-DE', languageCode: 'de', languageRegionCode: 'DE' }],
}));

test("the first screen is in the phone's language from the start", async () => {
  await startApp();
  expect(within(await find('login-continue-button')).queryByText('Weiter')).not.toBeNull();
});
