/**
 * `npm run soak [minutes]`: two windows write to the agents of two computers while everything around them goes wrong.
 * Afterwards each window must show every message once and in order, its drafts, and nothing that is still under way.
 * It prints what went wrong, and fails if anything has.
 */
import { DESKTOP, PHONE, startTestApp } from '../support/app';
import { openHome } from '../support/chatList';
import { takePageErrors } from '../support/windows';
import { checkWindow } from './checks';
import { causeTroubles } from './troubles';
import { Writer } from './writer';

const MINUTE_MS = 60_000;
const HEAP_MAX_GROWTH = 1.2;

async function soak(minutes: number): Promise<string[]> {
  const problems = new Set<string>();
  const hear = (line: string) => {
    // While a computer is away, the app asks another one for its conversations.
    if (!line.startsWith('No machine answers')) problems.add(`The platform says: ${line}`);
  };
  const app = await startTestApp({
    withLaptop: true,
    log: hear,
  });
  const { platform } = app;
  const laptop = await platform.switchLaptop(true);
  const conversations = [
    { machineId: platform.machine.id, sessionId: 'welcome' },
    { machineId: platform.machine.id, sessionId: 'clover-main' },
    { machineId: laptop.id, sessionId: 'laptop-welcome' },
    { machineId: laptop.id, sessionId: 'juniper-main' },
  ];
  const writers = [
    new Writer('desktop', await openHome(app, DESKTOP), conversations),
    new Writer('phone', await openHome(app, PHONE), conversations),
  ];
  for (const w of writers) {
    await w.page.reload();
    await w.page.waitForTimeout(3000);
  }
  const each = <Result>(act: (writer: Writer) => Promise<Result>) => Promise.all(writers.map(act));

  const endsAt = Date.now() + minutes * MINUTE_MS;
  const troubles = causeTroubles(platform, endsAt);
  await each((writer) => writer.write(Math.min(endsAt, Date.now() + MINUTE_MS)));
  const heapsBefore = await each((writer) => writer.heapMb());
  await each((writer) => writer.write(endsAt));
  const counts = await troubles;
  const heapsAfter = await each((writer) => writer.heapMb());
  await each(async (writer) => checkWindow(writer, [platform.machine, await platform.switchLaptop(true)]));

  console.log(`\n${minutes} minutes, in which`);
  for (const [trouble, count] of counts) console.log(`  ${trouble} (× ${count})`);
  for (const [index, writer] of writers.entries()) {
    const [before = 0, after = 0] = [heapsBefore[index], heapsAfter[index]];
    console.log(
      `${writer.name}: ${writer.sentCount} messages; heap ${before.toFixed(1)} MB, at the end ${after.toFixed(1)}`,
    );
    if (after > before * HEAP_MAX_GROWTH)
      problems.add(`${writer.name}: its heap has grown by more than a fifth`);
    for (const problem of writer.problems) problems.add(problem);
  }
  for (const error of await takePageErrors()) problems.add(error);
  await app.close();
  return [...problems];
}

async function main() {
  const problems = await soak(Number(process.argv[2] ?? 10));
  console.log(
    problems.length > 0 ? `\n${problems.join('\n')}` : '\nNothing was lost, doubled or left hanging.',
  );
  process.exit(problems.length > 0 ? 1 : 0);
}

void main();
