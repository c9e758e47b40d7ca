/** The tests that run inside the app, on a phone's services. */
import { beforeAll, jest, test } from '@jest/globals';
import { press, see, startApp, visit } from './support/phone';

// The iOS store's build leaves the developer's pages out.
jest.mock('@/config/storefrontPolicy', () => ({
  ...jest.requireActual<object>('@/config/storefrontPolicy'),
  isRouteHiddenOnStorefront: () => false,
}));

beforeAll(startApp);

test('all of them pass', async () => {
  await visit('/dev/tests');
  await press('tests-run-all');
  await see('8Total Tests8Passed0Failed');
});
