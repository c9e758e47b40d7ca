/**
 * `npm run soak [minutes]`: two windows write to the agents of two computers while everything around them goes wrong.
 * Afterwards, each window must show every message once and in order, its drafts, and no work in progress. Prints the
 * faults and the problems with their times, and fails if there were any problems.
 */
import { DESKTOP, PHONE, startTestApp } from '../support/app';
import { openHome } from '../support/chatList';
import { takePageErrors } from '../support/windows';
import { checkWindow, settleWindow } from './checks';
import { type Conversation, fillConversation } from './conversations';
import { causeTroubles } from './troubles';
import { Writer } from './writer';

const MINUTE_MS = 60_000;
/** Single measurements differ by as much, also when nothing leaks. */
const HEAP_MAX_GROWTH_MB = 15;
/** Belongs to no persona. The sidebar lists it with the default persona's threads, and a phone's drawer doesn't. */
const PLAIN_CONVERSATION = 'empty-conversation';

async function soak(minutes: number): Promise<string[]> {
  const problems = new Set<string>();
  const notePlatformLine = (line: string) => {
    // While a machine is away, the app asks another one for its conversations.
    if (!line.startsWith('No machine answers')) problems.add(`platform: ${line}`);
  };
  const app = await startTestApp({ withLaptop: true, log: notePlatformLine });
  const { platform } = app;
  const conversations: Conversation[] = [];
  for (const [machine, sessionIds] of [
    [platform.machine, ['clover-main', 'welcome', PLAIN_CONVERSATION]],
    [await platform.switchLaptop(true), ['laptop-welcome', 'juniper-main']],
  ] as const) {
    for (const sessionId of sessionIds) {
      await fillConversation(machine, sessionId);
      conversations.push({ machineId: machine.id, sessionId });
    }
  }
  const writers = [
    new Writer('desktop', await openHome(app, DESKTOP), conversations),
    new Writer(
      'phone',
      await openHome(app, PHONE),
      conversations.filter(({ sessionId }) => sessionId !== PLAIN_CONVERSATION),
    ),
  ];
  const each = <Result>(act: (writer: Writer) => Promise<Result>) => Promise.all(writers.map(act));

  const startedAt = Date.now();
  const endsAt = startedAt + minutes * MINUTE_MS;
  const troubles = causeTroubles(platform, endsAt);
  /** The size of each window's heap after each minute. */
  const heaps = writers.map((): number[] => []);
  for (let minute = 1; minute <= Math.ceil(minutes); minute++) {
    await each((writer) => writer.write(Math.min(endsAt, startedAt + minute * MINUTE_MS)));
    for (const [index, writer] of writers.entries()) heaps[index]?.push(await writer.heapMb());
  }
  await troubles;
  const machines = [platform.machine, await platform.switchLaptop(true)];
  // The last messages of one window also appear in the other.
  await each(settleWindow);
  await each((writer) => checkWindow(writer, machines));

  for (const [index, { name, count, countQueued, pressesInVain, problems: seen }] of writers.entries()) {
    const before = heaps[index]?.[0] ?? 0;
    // A single measurement may meet a page that is still being removed.
    const after = Math.min(...(heaps[index]?.slice(-3) ?? []));
    const heap = heaps[index]?.map((mb) => mb.toFixed(1)).join(', ');
    console.log(
      `${name}: ${count} messages in ${minutes} minutes, ${countQueued} of them queued, ${pressesInVain} presses in vain; heap by minute: ${heap} MB`,
    );
    if (after - before > HEAP_MAX_GROWTH_MB) {
      problems.add(`${name}: the heap has grown by more than ${HEAP_MAX_GROWTH_MB} MB`);
    }
    for (const problem of seen) problems.add(problem);
  }
  for (const error of await takePageErrors()) problems.add(error);
  await app.close();
  return [...problems];
}

async function main(): Promise<void> {
  const problems = await soak(Number(process.argv[2] ?? 10));
  console.log(
    problems.length > 0 ? `\n${problems.join('\n')}` : '\nNothing was lost, doubled or left hanging.',
  );
  process.exit(problems.length > 0 ? 1 : 0);
}

// An unhandled error ends the process.
void main();
