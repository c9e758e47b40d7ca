/** A build with an analytics key, and a local server that replaces the service. */
import { createServer } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { gunzipSync } from 'node:zlib';
import { afterAll, beforeAll, expect, jest, test } from '@jest/globals';
import { AppState } from 'react-native';
import { buildSettings } from './support/manifest';
import { send, signIn, startApp, until } from './support/phone';

// The factory hands out the real library, so that its own queue and its own requests are what the
// server sees.
jest.mock('posthog-react-native', () => jest.requireActual('posthog-react-native'));

const paths: string[] = [];
const events: { event: string; distinct_id: string }[] = [];

const service = createServer(async (request, response) => {
  paths.push(request.url ?? '');
  const body = await buffer(request);
  // A compressed body is unpacked first. An empty one is read as `{}`, which has no batch and adds
  // no events, but its path has been noted all the same.
  const text = String(request.headers['content-encoding'] ? gunzipSync(body) : body);
  events.push(...(JSON.parse(text || '{}').batch ?? []));
  response.end('{}');
});

/** The library sends its collected events whenever the app's state changes. */
function leaveAndReturn(): void {
  for (const state of ['background', 'active'] as const) {
    // The mock keeps the arguments of past calls, so the listeners that the app and the library
    // registered can be called from here.
    for (const [event, listener] of jest.mocked(AppState.addEventListener).mock.calls) {
      if (event === 'change') listener(state);
    }
  }
}

beforeAll(async () => {
  // Port 0 lets the system choose a free port, which is known only once the server listens. The
  // settings are filled in after that and before the app starts.
  await new Promise<void>((resolve) => service.listen(0, '127.0.0.1', resolve));
  const address = service.address();
  buildSettings.NORVO_ANALYTICS_KEY = 'project';
  buildSettings.NORVO_ANALYTICS_URL = `http://127.0.0.1:${typeof address === 'object' && address?.port}`;
  await startApp();
});
afterAll(() => void service.close());

test('events are sent from the sign-in on, under one user, and nothing else is requested', async () => {
  // Gives the library an occasion to send before anybody has signed in. An event from that time
  // would push `$identify` from the first place below.
  leaveAndReturn();
  await signIn();
  await send('hello');
  await until('the event of the message', () => {
    // Repeated at each attempt, because the event may be collected only after an earlier change of
    // state has sent the others.
    leaveAndReturn();
    return events.some(({ event }) => event === 'message_sent');
  });
  expect(events.slice(0, 2)).toMatchObject([{ event: '$identify' }, { event: 'Application Opened' }]);
  expect(new Set(events.map((event) => event.distinct_id)).size).toBe(1);
  // Several batches leave one path in the set, while a request for anything else would add a
  // second.
  expect([...new Set(paths)]).toEqual(['/batch/']);
});
