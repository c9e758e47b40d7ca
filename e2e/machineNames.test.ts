/** With two computers, every page that shows data of the one that isn't chosen names it. */
import type { Page, Request } from 'playwright-core';
import { expect, test } from 'vitest';
import { addresses, visit } from './support/addresses';
import { startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';

const LAPTOP = 'travel-laptop';
/** They show a conversation, which has a computer of its own, or need no sign-in. */
const OTHER_PAGES = /^\/($|session\/[^/]+conversation|wobba\/|pane\/|remote\/|oauth|restore|login|server$)/;
/** It asks the machine in use, once the typing rests, which takes longer than a page is watched. */
const SEARCH = '/session/search?q=caption';
const DETAILS = [
  '/inbox?connector=garden-chat',
  '/inbox?tab=sources&connector=garden-chat',
  SEARCH,
  '/skills?pluginDetail=mail-accounts',
];
/** Each shows data of one computer, which is the laptop if the address names it or the chosen one is off. */
const OF_ONE_COMPUTER = [
  '/agent',
  '/inbox',
  '/settings/archived-threads',
  '/settings/hooks',
  '/settings/mcp',
  '/settings/profiles',
  '/settings/scheduled-tasks',
  '/settings/secrets',
  '/settings/storage',
  '/skills',
];
/** A page has all its data once it has loaded no script and asked no computer for so long. */
const QUIET_MS = 150;
const NAME_WAIT_MS = 10_000;

/** Collects the operations that the laptop answers. */
async function openWithLaptop(app: TestApp) {
  const laptop = await app.platform.switchLaptop(true);
  const asked = new Set<string>();
  let steps = 0;
  for (const machine of [laptop, app.platform.machine]) {
    const call = machine.call.bind(machine);
    machine.call = (question) => {
      steps++;
      if (machine === laptop) asked.add(question.method);
      return call(question);
    };
  }
  const page = await openHome(app);
  const countScript = (request: Request) => {
    if (request.resourceType() === 'script') steps++;
  };
  page.on('request', countScript);
  page.on('requestfinished', countScript);
  /** Returns what the laptop is asked, also later, until the next page opens. */
  const open = async (path: string) => {
    asked.clear();
    await visit(page, path);
    for (let before = -1; before !== steps; ) {
      before = steps;
      await page
        .locator('[role=progressbar]:not([aria-valuenow])')
        .filter({ visible: true })
        .first()
        .waitFor({ state: 'hidden' });
      await page.evaluate(
        (ms) => new Promise((done) => requestIdleCallback(() => setTimeout(done, ms))),
        QUIET_MS,
      );
    }
    return asked;
  };
  return { laptop, page, open };
}

const isNamed = (page: Page) =>
  page
    .getByText(LAPTOP)
    .filter({ visible: true })
    .first()
    .waitFor({ timeout: NAME_WAIT_MS })
    .then(
      () => true,
      () => false,
    );

/** Returns the pages that show data of the laptop, and those among them that don't name it. */
async function survey({ isOff = false, isInAddress = false }) {
  const app = await startTestApp({ withLaptop: true });
  try {
    const { laptop, page, open } = await openWithLaptop(app);
    await app.platform.faults.cause({ machineOffline: isOff });
    await page
      .getByTestId('machine-selector')
      .getByText(isOff ? 'offline' : 'online')
      .waitFor();
    // Each start of the interface asks all computers for what waits for the user.
    const always = new Set(await open('/settings/about'));
    const paths = addresses(app.platform.machine.id).filter((path) => !OTHER_PAGES.test(path));
    const ofLaptop: string[] = [];
    const unnamed: string[] = [];
    for (const path of [...paths, ...DETAILS]) {
      const separator = path.includes('?') ? '&' : '?';
      const asked = await open(isInAddress ? `${path}${separator}machineId=${laptop.id}` : path);
      const own = () => [...asked].filter((method) => !always.has(method));
      // On a busy machine, a page may look complete before it asks.
      const isExpected =
        ((isOff || isInAddress) && OF_ONE_COMPUTER.includes(path)) || (isOff && path === SEARCH);
      if (isExpected) await expect.poll(own, { message: path, timeout: NAME_WAIT_MS }).not.toEqual([]);
      if (own().length === 0) continue;
      ofLaptop.push(path);
      if (!(await isNamed(page))) unnamed.push(`${path}: ${own().join(', ')}`);
    }
    return { ofLaptop, unnamed };
  } finally {
    await app.close();
  }
}

test('every page that shows data of the other computer names it', { timeout: 240_000 }, async () => {
  const [on, off, inAddress] = await Promise.all([
    survey({}),
    survey({ isOff: true }),
    survey({ isInAddress: true }),
  ]);
  expect({ on: on.ofLaptop, off: off.unnamed, inAddress: inAddress.unnamed }).toEqual({
    on: [],
    off: [],
    inAddress: [],
  });
  // An address that no longer exists would not be visited.
  for (const { ofLaptop } of [off, inAddress])
    expect(ofLaptop).toEqual(expect.arrayContaining(OF_ONE_COMPUTER));
});
