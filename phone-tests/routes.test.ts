/**
 * Every screen of src/app/ is rendered on a phone, signed out and signed in. A new parameter of a route needs a sample
 * here and in e2e/support/addresses.ts.
 */
import { beforeAll, describe, test } from '@jest/globals';
import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';
import { screenAtRest, see, signIn, startApp, until, visit } from './support/phone';
import { mountedScreenFiles, screenFiles } from './support/routeFiles';

/** A value that exists on the local platform for each parameter, by the route up to that parameter. */
const SAMPLES = new Map([
  ['/session/[id]', 'long-conversation'],
  ['/pane/session/[id]', 'long-conversation'],
  ['/session/[id]/message/[messageId]', 'long-conversation-1999%230'],
  ['/session/[id]/task/[taskId]', 'item:clover-fence'],
  ['/session/[id]/card/[cardId]', 'no-such-card'],
  ['/session/[id]/task-thread/[threadId]', 'clover-beans'],
  ['/wobba/[id]', 'default'],
  ['/calls/[contactId]', 'default'],
  ['/wobba/[id]/thread/[threadId]', 'long-conversation'],
  ['/machine/[id]', 'no-such-machine'],
  ['/remote/[machineId]', 'no-such-machine'],
  ['/agent/[id]', 'gardener'],
  ['/user/[id]', 'no-such-user'],
  ['/plugin-page/[slug]', 'garden'],
  ['/plugin-page/[slug]/[entryId]', 'weather'],
]);

/** A text on each signed-in screen that only appears once its data has loaded. */
const LOADED = new Map([
  ['/session/[id]', '2,000 records'],
  ['/wobba/[id]', 'only a small stand-in'],
  ['/ideas', 'Begin the day with a short report'],
  ['/friends', 'Robin Field'],
  ['/user/[id]', 'User not found'],
  ['/wobba/[id]/thread/[threadId]', '2,000 records'],
]);

const ROUTES = screenFiles.map((file) => ({
  file,
  route: file.replace(/^\.|\/\([^)]+\)|(\/index)?\.tsx?$/g, '') || '/',
}));

function samplePath(route: string): string {
  if (route === '/+not-found') return '/no-such-screen';
  // Shortens the text, which would otherwise stream for two minutes.
  if (route === '/dev/stick-stream') return `${route}?chunks=1`;
  return route.replace(/\[[^\]]+\]/g, (parameter, at: number) => {
    const upToParameter = route.slice(0, at) + parameter;
    const sample = SAMPLES.get(upToParameter);
    if (!sample) throw new Error(`Add a value for "${upToParameter}" to SAMPLES in ${__filename}.`);
    return sample;
  });
}

async function draw(file: string, route: string): Promise<void> {
  // The home stays mounted beneath every other screen.
  if (route !== '/') mountedScreenFiles.delete(file);
  await visit(samplePath(route));
  await until(`the screen of ${file}`, () => mountedScreenFiles.has(file));
  await screenAtRest();
}

beforeAll(startApp);

describe('signed out', () => {
  test.each(ROUTES)('$route is rendered', ({ file, route }) => draw(file, route));
});

describe('signed in', () => {
  beforeAll(async () => {
    await visit('/');
    await signIn();
  });

  test.each(ROUTES)('$route is rendered', async ({ file, route }) => {
    await draw(file, route);
    const words = LOADED.get(route);
    if (words && !isRouteHiddenOnStorefront(samplePath(route))) await see(words);
  });
});
