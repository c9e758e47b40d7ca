/** The tests that run inside the app, with a phone's services. */
import { beforeAll, jest, test } from '@jest/globals';
import { press, see, startApp, visit } from './support/phone';

// The build for the iOS store doesn't contain the developer's pages.
jest.mock('@/config/storefrontPolicy', () => ({
  ...jest.requireActual<object>('@/config/storefrontPolicy'),
  isRouteHiddenOnStorefront: () => false,
}));

beforeAll(startApp);

test('all suites pass', async () => {
  await visit('/dev/tests');
  await press('tests-run-all');
  await see('8Total Tests8Passed0Failed');
});
