import { readFileSync } from 'node:fs';
import type { AxeResults, RunOptions } from 'axe-core';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { addresses, visit } from './support/addresses';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { smallTargets } from './support/touchTargets';

const AXE = readFileSync('node_modules/axe-core/axe.min.js', 'utf8');
const AXE_OPTIONS: RunOptions = {
  resultTypes: ['violations'],
  rules: {
    // The rule joins the texts of neighbouring elements without a space, and then doesn't find them in the name.
    'label-content-name-mismatch': { enabled: false },
    // Chromium and Firefox let the keyboard scroll an area without controls.
    'scrollable-region-focusable': { enabled: false },
  },
};

/** Text colours that stay although their contrast is lower than required, in axe's notation. */
const SETTLED_COLORS = [
  // The filled delete button.
  '#ffffff on #ff3b30',
];

/**
 * In a conversation's header and below a message, buttons stand close together, and the area for a finger ends at the
 * next one.
 */
const CLOSE_TOGETHER = /^(header-(search|sources|progress)|(agent|user)-message-\S+|BUTTON "Voice call") /;

const LOADING_MAX_MS = 10_000;

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

/** The pages that work without a sign-in. Signing in begins on the last one. */
const SIGNED_OUT = ['/login', '/restore', '/restore/manual', '/server', '/'];

/** Addresses that lead a signed-in user to another one. */
const REDIRECTS = {
  '/inbox/sources': '/inbox?tab=sources',
  '/login': '/',
  '/oauth/callback': '/',
  '/remote-control': '/settings/machines',
  '/restore': '/',
  '/restore/manual': '/',
  '/session/long-conversation/info': '/session/long-conversation/details',
};
const DEVICES = {
  phone: {
    window: PHONE,
    // The home shows every conversation.
    redirects: {
      ...REDIRECTS,
      '/calls': '/?session=welcome',
      '/calls/pip': '/?session=pip-main',
      '/session/long-conversation': '/?session=long-conversation',
      '/wobba/default': '/?session=welcome',
      '/wobba/default/thread/long-conversation': '/?session=long-conversation',
    },
  },
  desktop: {
    window: DESKTOP,
    redirects: {
      ...REDIRECTS,
      '/calls': '/',
      '/calls/pip': '/wobba/pip',
      '/settings': '/settings/appearance',
    },
  },
};

test('on every page, controls have names and valid roles and are large enough for a finger, and texts have enough contrast', {
  timeout: 600_000,
}, async () => {
  const found = await Promise.all(
    Object.entries(DEVICES).map(async ([device, { window, redirects }]) => {
      const page = await app.open(window);
      await page.locator('#startup').waitFor({ state: 'detached' });
      const signedOut = await walk(page, SIGNED_OUT);
      await signIn(page, app.platform.account);
      await page.getByTestId('conversation-welcome').waitFor();
      const signedIn = await walk(page, addresses(app.platform.machine.id), redirects);
      return [...signedOut, ...signedIn].map((problem) => `${device} ${problem}`);
    }),
  );
  expect(found.flat()).toEqual([]);
});

async function walk(
  page: Page,
  paths: string[],
  redirects: Readonly<Record<string, string>> = {},
): Promise<string[]> {
  await page.evaluate(AXE);
  const found: string[] = [];
  const screens = new Set<string>();
  for (const path of paths) {
    screens.add(await follow(page, path));
    const { origin, href } = new URL(page.url());
    const shown = href.slice(origin.length);
    if (shown !== (redirects[path] ?? path)) found.push(`${path}: shows ${shown}`);
    // On a slow machine, a page may still be loading.
    const deadline = Date.now() + LOADING_MAX_MS;
    let left = await problems(page);
    while (left.length > 0 && Date.now() < deadline) left = await problems(page);
    found.push(...left.map((problem) => `${path}: ${problem}`));
  }
  // An address alone doesn't tell that its page is there.
  expect(screens.size).toBeGreaterThan(paths.length / 2);
  return found;
}

/** Waits until the page's own content is there, and returns its text. */
async function follow(page: Page, path: string): Promise<string> {
  await visit(page, path);
  return page.evaluate(async () => {
    const deadline = Date.now() + 15_000;
    for (let size = 0, looks = 0; looks < 3 && Date.now() < deadline; looks++) {
      await new Promise((resolve) => setTimeout(resolve, 500));
      const now = document.querySelectorAll('*').length;
      if (now !== size) looks = 0;
      size = now;
    }
    // biome-ignore lint/performance/useDomNodeTextContent: the text of a hidden screen must not count.
    return document.body.innerText;
  });
}

async function problems(page: Page): Promise<string[]> {
  const isPhone = await page.evaluate(() => matchMedia('(pointer: coarse)').matches);
  const small = isPhone ? (await smallTargets(page)).filter((target) => !CLOSE_TOGETHER.test(target)) : [];
  const { violations } = await page.evaluate(
    (options) =>
      (globalThis as unknown as { axe: { run(options: RunOptions): Promise<AxeResults> } }).axe.run(options),
    AXE_OPTIONS,
  );
  const wrong = violations
    .filter(({ impact }) => impact === 'critical' || impact === 'serious')
    .flatMap(({ id, nodes }) =>
      nodes.map(({ html, any: [check] }) => {
        const colors = id === 'color-contrast' ? ` ${check?.data.fgColor} on ${check?.data.bgColor}` : '';
        return `${id}${colors} ${html.slice(0, 200)}`;
      }),
    )
    .filter((problem) => !SETTLED_COLORS.some((colors) => problem.startsWith(`color-contrast ${colors}`)));
  return [...small, ...wrong, ...(await namingProblems(page))];
}

/** A page's one heading names the document. Panels and dialogs over the page have headings of their own. */
async function namingProblems(page: Page): Promise<string[]> {
  const headings = page.locator('main h1:not(article *, [role=group] *, [role=dialog] *)');
  const names = await headings.filter({ visible: true }).allInnerTexts();
  return [
    ...((await page.title()) === 'NorvoHost' ? ['nothing names the document'] : []),
    ...(names.length > 1 ? [`several first-level headings: ${names.join(', ')}`] : []),
  ];
}
