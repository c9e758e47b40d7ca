/** The shared tools for pages, tested on the developer page of controls. */
import { beforeAll, expect, jest, test } from '@jest/globals';
import { act, screen, within } from '@testing-library/react-native/pure';
import { RefreshControl } from 'react-native';
import { find, see, startApp, until, visit } from './support/phone';

// The build for the iOS store doesn't contain the developer's pages.
jest.mock('@/config/storefrontPolicy', () => ({
  ...jest.requireActual<object>('@/config/storefrontPolicy'),
  isRouteHiddenOnStorefront: () => false,
}));

beforeAll(async () => {
  await startApp();
  await visit('/dev/controls');
});

test('pulling to refresh shows a spinner until the reload has ended, and keeps the rows', async () => {
  await see('Morning summary');
  const page = await find('load-sample');
  const control = () => page.findByType(RefreshControl).props;
  expect(control().refreshing).toBe(false);
  act(() => control().onRefresh());
  expect(control().refreshing).toBe(true);
  expect(screen.queryByText('Morning summary')).not.toBeNull();
  await until('the spinner to stop', () => !control().refreshing);
});

test('of thousands of rows only the first are mounted', async () => {
  const list = within(await find('virtual-list'));
  await until('the first row', () => list.queryAllByText('File 1').at(0));
  expect(list.queryAllByText(/^File \d+$/).length).toBeLessThan(100);
});
