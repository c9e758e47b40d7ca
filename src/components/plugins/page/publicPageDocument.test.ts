import { expect, test, vi } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { PublicPageDocument, type PublicPagePort } from './publicPageDocument';

const TICKET = 'ticket';

function makePort() {
  const posted: Record<string, unknown>[] = [];
  const port: PublicPagePort = {
    postMessage: (message) => posted.push(message),
    close: vi.fn(),
    onmessage: null,
  };
  const say = (data: unknown) =>
    port.onmessage?.call(new MessageChannel().port1, new MessageEvent('message', { data }));
  return { port, posted, say };
}

function makeDocument() {
  const clock = manualClock();
  const revoked = vi.fn();
  const call = vi.fn((request: unknown, reply: (answer: object) => void) => reply({ to: request }));
  return { clock, revoked, call, document: new PublicPageDocument({ ticket: TICKET, revoked, call, clock }) };
}

test.each(['offer', 'load'])(
  'a document that starts with its %s can send requests once it has answered the probe',
  (first) => {
    const { clock, revoked, document } = makeDocument();
    const { port, posted, say } = makePort();
    const steps = { offer: () => document.offer(TICKET, [port]), load: () => document.load() };
    steps[first === 'offer' ? 'offer' : 'load']();
    steps[first === 'offer' ? 'load' : 'offer']();
    say({ request: 'early' });
    const { probe } = posted[0] ?? {};
    say({ probe, loaded: false });
    say({ probe: 'guessed', loaded: true });
    expect(posted).toHaveLength(1);
    say({ probe, loaded: true });
    say({ request: 'read' });
    expect(posted.slice(1)).toEqual([{ activate: true }, { reply: { to: 'read' } }]);
    clock.pass(10_000);
    expect(revoked).not.toHaveBeenCalled();
  },
);

test('only the first offer with the ticket and a single port counts', () => {
  const { document } = makeDocument();
  const [other, pair, second, ours, late] = [makePort(), makePort(), makePort(), makePort(), makePort()];
  document.offer('guessed', [other.port]);
  document.offer(TICKET, [pair.port, second.port]);
  document.offer(TICKET, [ours.port]);
  document.offer(TICKET, [late.port]);
  document.offer('', [late.port]);
  expect(
    [other, pair, second, ours, late].map(({ port }) => vi.mocked(port.close).mock.calls.length),
  ).toEqual([1, 1, 1, 0, 2]);
});

test.each<[string, (parts: ReturnType<typeof makeDocument> & ReturnType<typeof makePort>) => void]>([
  ['loads again', ({ document }) => document.load()],
  ['departs', ({ say }) => say({ departed: true })],
])('a document that %s loses its access, and its open requests stay unanswered', (_, leave) => {
  const made = makeDocument();
  const { document, call, revoked } = made;
  const connection = makePort();
  const { port, posted, say } = connection;
  let answer = (_reply: object) => {};
  call.mockImplementation((_request, reply) => {
    answer = reply;
  });
  document.offer(TICKET, [port]);
  document.load();
  say({ probe: posted[0]?.probe, loaded: true });
  say({ request: 'read' });
  leave({ ...made, ...connection });
  const before = posted.length;
  answer({ secret: true });
  expect(posted).toHaveLength(before);
  expect(port.close).toHaveBeenCalledOnce();
  expect(revoked).toHaveBeenCalledOnce();
});

test('a document that has not answered in time loses its access', () => {
  const { clock, revoked, document } = makeDocument();
  document.load();
  clock.pass(1499);
  expect(revoked).not.toHaveBeenCalled();
  clock.pass(1);
  expect(revoked).toHaveBeenCalledOnce();
});
