import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiSocket } from '../apiSocket';
import { accessToken, startTestServer, type TestServer } from './testServer.fixture';

/** A packing in which each event is numbered, so that a missed one puts the reader out of step. */
vi.mock('./wireCodecs', async (load) => ({
  ...(await load<typeof import('./wireCodecs')>()),
  createPushDictionaryDecoder: () => {
    let expected = 0;
    return ([serial, payload]: [number, unknown]) => {
      expected += 1;
      if (serial !== expected) throw new Error('out of step');
      return payload;
    };
  },
  decodePushPayload: (payload: unknown) => {
    if (payload === 'rubbish') throw new Error('unreadable');
    return payload;
  },
}));

let server: TestServer;
let api: ApiSocket;

beforeEach(async () => {
  server = await startTestServer();
  api = new ApiSocket();
});

afterEach(async () => {
  api.disconnect();
  await server.close();
});

test('packed events stay in step across dropped ones, and a gap opens a new connection', async () => {
  let account = 0;
  api.bindPaneIdentityEpoch(() => account);
  const received: unknown[] = [];
  api.onMessage('update', (payload) => received.push(payload));
  const connected = server.nextClient();
  api.initialize({ endpoint: server.endpoint, token: accessToken('ada') });
  const client = await connected;

  client.emit('update', [1, 'one']);
  client.emit('unhandled', [2, 'two']);
  client.emit('update', [3, 'rubbish']);
  await api.emitWithAck('echo', {});
  account = 1;
  client.emit('update', [4, 'for the earlier account']);
  await api.emitWithAck('echo', {});
  account = 0;
  client.emit('update', [5, 'five']);
  await api.emitWithAck('echo', {});
  expect(received).toEqual(['one', 'five']);

  const replaced = server.nextClient();
  client.emit('update', [7, 'after a gap']);
  (await replaced).emit('update', [1, 'anew']);
  await api.emitWithAck('echo', {});
  expect(received).toEqual(['one', 'five', 'anew']);
});
