/**
 * Runs the pages of the browser panes in this computer's own Chromium, if there is one. It starts with the first page
 * that somebody watches.
 */
import { accessSync, constants } from 'node:fs';
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import type { BrowserContext, Page } from 'playwright-core';

export type PageNews = { id: string; url: string; title: string };

type OpenPage = { page: Page; viewerUrl: string };

const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome'];

/** Null when there is no Chromium. */
export function findChromium(): string | null {
  if (process.env.NORVO_CHROMIUM) return process.env.NORVO_CHROMIUM;
  const folders = (process.env.PATH ?? '').split(delimiter);
  const paths = folders.flatMap((folder: string) => NAMES.map((name) => join(folder, name)));
  return paths.find(isProgram) ?? null;
}

function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The address of the page that replaces one that can't be loaded. */
export const ERROR_PAGE = 'chrome-error:';

/** A failure shows on the page itself. */
async function goTo(page: Page, url: string): Promise<void> {
  await page.goto(url, { waitUntil: 'commit' }).catch(() => {});
}

const pageOf = (
  title: string,
  body: string,
) => `<!doctype html><meta name="color-scheme" content="light dark">
<title>${title}</title><style>body { font: 16px/1.5 system-ui; max-width: 36em; margin: 15vh auto; padding: 0 24px }
li { padding: 12px 0; border-bottom: 1px solid #8884 } ul { padding: 0; list-style: none }</style><h1>${title}</h1>${body}`;

const UNREACHABLE = pageOf('This page cannot be reached', '<p>Check its address and your connection.</p>');

const showUnreachable = (html: string) => {
  document.documentElement.innerHTML = html;
};

/** The agent browses this shop, which exists only here. */
const SEED_SHOP = 'https://garden.example';
const SEED_PAGE = pageOf('Seeds for spring', '<ul><li>Beans<li>Carrots<li>Radishes</ul>');

export class PageBrowser {
  #running: Promise<{ context: BrowserContext; port: string; folder: string }> | null = null;
  readonly #pages = new Map<string, Promise<OpenPage>>();

  constructor(
    private readonly executablePath: string,
    private readonly onNews: (news: PageNews) => void,
  ) {}

  /** The address at which a client can watch and use the page. */
  async watch(id: string, url: string): Promise<string> {
    let opening = this.#pages.get(id);
    if (!opening) {
      opening = this.#open(id, url);
      this.#pages.set(id, opening);
      opening.catch(() => this.#pages.delete(id));
    }
    return (await opening).viewerUrl;
  }

  /** Only pages that somebody has watched are open. */
  isOpen(id: string): boolean {
    return this.#pages.has(id);
  }

  async show(id: string, url: string): Promise<void> {
    const open = await this.#pages.get(id);
    if (open) await goTo(open.page, url);
  }

  async closePage(id: string): Promise<void> {
    const opening = this.#pages.get(id);
    this.#pages.delete(id);
    await opening?.then(({ page }) => page.close()).catch(() => {});
  }

  async close(): Promise<void> {
    const running = await this.#running?.catch(() => null);
    if (!running) return;
    await running.context.close();
    await rm(running.folder, { recursive: true, force: true, maxRetries: 5 });
  }

  async #open(id: string, url: string): Promise<OpenPage> {
    this.#running ??= this.#start();
    this.#running.catch(() => this.#forget());
    const { context, port } = await this.#running;
    const page = await context.newPage();
    const session = await context.newCDPSession(page);
    const { targetInfo } = await session.send('Target.getTargetInfo');
    const reportPage = async () => {
      // Headless browsers leave their error page empty.
      if (page.url().startsWith(ERROR_PAGE))
        await page.evaluate(showUnreachable, UNREACHABLE).catch(() => {});
      const title = await page.title().catch(() => '');
      this.onNews({ id, url: page.url(), title });
    };
    page.on('domcontentloaded', reportPage);
    page.on('framenavigated', (frame) => frame === page.mainFrame() && void reportPage());
    // The client opens a tab for the address of a popup.
    page.on('popup', (popup) => void popup.close().catch(() => {}));
    void goTo(page, url);
    return { page, viewerUrl: `ws://127.0.0.1:${port}/devtools/page/${targetInfo.targetId}` };
  }

  /** The next page starts the browser again. */
  #forget(): void {
    this.#running = null;
    this.#pages.clear();
  }

  async #start() {
    const { chromium } = await import('playwright-core');
    const folder = await mkdtemp(join(tmpdir(), 'norvo-pages-'));
    const context = await chromium.launchPersistentContext(folder, {
      executablePath: this.executablePath,
      viewport: null,
      // Chromium's sandbox doesn't work for the root user.
      chromiumSandbox: process.getuid?.() !== 0,
      // Whoever knows a page's id can control it, and no other website can learn the id.
      args: ['--remote-debugging-port=0', '--remote-allow-origins=*'],
    });
    context.on('close', () => this.#forget());
    await context.route(`${SEED_SHOP}/**`, (route) =>
      route.fulfill({ contentType: 'text/html', body: SEED_PAGE }),
    );
    const [port = ''] = (await readFile(join(folder, 'DevToolsActivePort'), 'utf8')).split('\n');
    return { context, port, folder };
  }
}
