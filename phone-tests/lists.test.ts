/** Lists that phones draw and refresh in their own way. */
import { beforeAll, expect, jest, test } from '@jest/globals';
import { act, within } from '@testing-library/react-native/pure';
import { RefreshControl } from 'react-native';
import { find, see, signIn, startApp, until, visit } from './support/phone';

// The build for the iOS store doesn't contain the developer's pages.
jest.mock('@/config/storefrontPolicy', () => ({
  ...jest.requireActual<object>('@/config/storefrontPolicy'),
  isRouteHiddenOnStorefront: () => false,
}));

beforeAll(async () => {
  await startApp();
  await signIn();
});

test('pulling to refresh shows a spinner until the reload has ended, and keeps the rows', async () => {
  await visit('/inbox');
  const page = await find('connectors-hub');
  await see('Garden chat');
  const control = () => page.findByType(RefreshControl).props;
  expect(control().refreshing).toBe(false);
  act(() => control().onRefresh());
  expect(control().refreshing).toBe(true);
  await see('Garden chat');
  await until('the spinner to stop', () => !control().refreshing);
});

test('of hundreds of rows only the first are mounted', async () => {
  const { log }: typeof import('@/utils/debugLog') = require('@/utils/debugLog');
  for (let line = 1; line <= 900; line++) log.log(`Line ${line} of many`);
  await visit('/dev/logs');
  const list = within(await find('dev-logs-lines'));
  await until('a row', () => list.queryAllByText(/of many/).at(0));
  expect(list.queryAllByText(/of many/).length).toBeLessThan(100);
});
