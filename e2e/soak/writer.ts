/**
 * A user at one window, who goes from conversation to conversation, sends a message in each, and leaves the next one as
 * a draft. Collects what goes wrong in `problems`.
 */
import { join } from 'node:path';
import type { CDPSession, Page } from 'playwright-core';
import { chatList } from '../support/chatList';
import { shown } from '../support/page';
import { clickInSidebar } from '../support/sidebar';
import type { Conversation } from './conversations';
import { logLine } from './logLine';

const SCREENSHOTS = 'dist/reports/soak';
/** Sends nothing more while this many messages wait, or the agents would have work for hours. */
const WAITING_MAX = 2;
/** Longer than a computer is away. */
const PRESSED_WITHIN_MS = 60_000;
/** What one writes in a row while the agent is busy or its computer away. */
const WRITTEN_IN_A_ROW = 4;
const RESENT_AFTER_MS = 30_000;
const HOVERED_WITHIN_MS = 3_000;
const HOVERS_MAX = 10;
const MB = 1_000_000;

export class Writer {
  readonly problems: string[] = [];
  /** The number of messages that were written. */
  count = 0;
  /** Those of them that had to wait for the agent or its computer. */
  countQueued = 0;
  pressesInVain = 0;
  /** The sent messages of each conversation, in order. */
  readonly #sent = new Map<string, string[]>();
  readonly #sentAgain = new Set<string>();
  readonly #drafts = new Map<string, string>();
  readonly #pagedBack = new Set<Conversation>();
  /** The machine whose conversations the sidebar lists. */
  #machineId: string | undefined;

  constructor(
    readonly name: string,
    readonly page: Page,
    readonly conversations: readonly Conversation[],
  ) {
    this.#machineId = conversations[0]?.machineId;
    // A dialog explains why a message couldn't be sent again, and covers everything else.
    void page.addLocatorHandler(this.#refusal, (button) => button.click());
  }

  get #refusal() {
    return this.page.getByRole('dialog').getByRole('button', { name: 'OK' });
  }

  async write(until: number): Promise<void> {
    // An error in the page closes the page.
    const isOver = () => Date.now() > until || this.page.isClosed();
    while (!isOver()) {
      for (const conversation of this.conversations) {
        if (isOver()) return;
        await this.attempt(`write in ${conversation.sessionId}`, () => this.#writeIn(conversation));
      }
    }
  }

  async #writeIn(conversation: Conversation): Promise<void> {
    if (!(await this.open(conversation))) return;
    await this.#pageBack(conversation);
    await this.checkDraft(conversation);
    await this.sendFailedAgain();
    // The page of a persona takes no messages while its computer is away, but other conversations do.
    if (await shown(this.page, 'home-offline').count()) return;
    if ((await shown(this.page, /^queued-message-/).count()) >= WAITING_MAX) return;
    const { sessionId } = conversation;
    for (let written = 0; written < WRITTEN_IN_A_ROW; written++) {
      const text = `essay 400, slow: ${this.name} ${++this.count}`;
      await this.#send(text);
      this.#sent.set(sessionId, [...this.sentTo(conversation), text]);
      if (
        !(await shown(this.page, /^queued-message-/)
          .filter({ hasText: text })
          .count())
      )
        break;
      this.countQueued += 1;
    }
    const draft = `After ${this.count} I wonder`;
    await shown(this.page, 'chat-composer').fill(draft);
    this.#drafts.set(sessionId, draft);
  }

  /** Loads older pages once, so that the window has its full transcript before its heap is first measured. */
  async #pageBack(conversation: Conversation): Promise<void> {
    if (this.#pagedBack.has(conversation)) return;
    this.#pagedBack.add(conversation);
    // A real click would scroll to the button first, and older pages might then load by themselves and remove it.
    await chatList(this.page).getByTestId('chat-load-older').dispatchEvent('click');
  }

  /** Opens the conversation from the sidebar. Returns false while its machine can't be chosen. */
  async open({ machineId, sessionId }: Conversation): Promise<boolean> {
    if (machineId !== this.#machineId) {
      await this.#openSidebar();
      await shown(this.page, 'machine-selector').click();
      const machine = this.page.getByTestId(`machine-${machineId}`);
      await machine.waitFor();
      if (await machine.isDisabled()) {
        await this.page.keyboard.press('Escape');
        return false;
      }
      await machine.click();
      this.#machineId = machineId;
    }
    await this.#openSidebar();
    await clickInSidebar(this.page, sessionId);
    await shown(this.page, `conversation-${sessionId}`).getByTestId('chat-list').waitFor();
    return true;
  }

  /** On a phone the sidebar is a drawer, and everything beside the open drawer is inert. */
  async #openSidebar(): Promise<void> {
    const button = shown(this.page, 'open-drawer').and(this.page.locator(':not([inert] *)'));
    if (await button.isVisible()) await button.click();
  }

  /** Presses again when the text is still there, as people do: a busy browser may miss a press. */
  async #send(text: string): Promise<void> {
    const field = shown(this.page, 'chat-composer');
    await field.fill(text);
    while ((await field.inputValue()) === text) {
      await shown(this.page, 'chat-send').click({ timeout: PRESSED_WITHIN_MS });
      await this.page.waitForTimeout(500);
      if ((await field.inputValue()) === text) this.pressesInVain += 1;
    }
  }

  /** Messages that fail again wait for the next visit. */
  async sendFailedAgain(): Promise<void> {
    const failed = chatList(this.page)
      .getByTestId('user-message')
      .filter({ has: this.page.getByTestId('message-failed') });
    while (await failed.count()) {
      const text = await failed.first().getByTestId('user-bubble').innerText();
      this.#sentAgain.add(text);
      const message = failed.filter({ hasText: text });
      // The button shows only while the mouse is over the message, and the list may move meanwhile.
      for (let tries = 0, isPressed = false; !isPressed && tries < HOVERS_MAX; tries++) {
        await message.hover();
        const press = message.getByTestId('user-message-resend').click({ timeout: HOVERED_WITHIN_MS });
        isPressed = await press.then(
          () => true,
          () => false,
        );
      }
      // `waitFor` would first close the dialog that it waits for.
      const deadline = Date.now() + RESENT_AFTER_MS;
      while ((await message.count()) && !(await this.#refusal.isVisible())) {
        if (Date.now() > deadline) throw new Error(`"${text}" was neither sent again nor refused`);
        await this.page.waitForTimeout(100);
      }
      if (await this.#refusal.isVisible()) return;
    }
  }

  async checkDraft({ sessionId }: Conversation): Promise<void> {
    const kept = await shown(this.page, 'chat-composer').inputValue();
    const draft = this.#drafts.get(sessionId) ?? '';
    if (kept !== draft) await this.note(`the draft "${draft}" in ${sessionId} has become "${kept}"`);
  }

  sentTo({ sessionId }: Conversation): readonly string[] {
    return this.#sent.get(sessionId) ?? [];
  }

  /** The position of a failed message depends on when it was sent again. */
  wasSentOnce = (text: string): boolean => !this.#sentAgain.has(text);

  /** Records a failure as a problem and goes on. */
  async attempt(what: string, act: () => Promise<unknown>): Promise<void> {
    try {
      await act();
    } catch (error) {
      await this.note(`could not ${what}: ${String(error).split('\n', 1)}`);
    }
  }

  /** Records the first difference between two lists. */
  async compare(problem: string, found: readonly string[], wanted: readonly string[]): Promise<void> {
    const length = Math.max(found.length, wanted.length);
    const place = Array.from({ length }, (_, index) => found[index] === wanted[index]).indexOf(false);
    if (place < 0) return;
    const [a = 'nothing', b = 'nothing'] = [found[place], wanted[place]];
    let same = 0;
    while (same < a.length && a[same] === b[same]) same += 1;
    const part = (text: string) => JSON.stringify(text.slice(Math.max(0, same - 10), same + 50));
    await this.note(`${problem}: number ${place + 1} of ${length} has ${part(a)} and not ${part(b)}`);
  }

  async note(problem: string): Promise<void> {
    const path = join(SCREENSHOTS, `${this.name}-${this.problems.length + 1}.png`);
    const line = `${this.name}: ${problem} (${path})`;
    this.problems.push(line);
    logLine(line);
    await this.page.screenshot({ path }).catch(() => {});
  }

  /**
   * The size of the heap after a garbage collection. Always measured on the same screen, since visible rows need memory
   * too.
   */
  async heapMb(): Promise<number> {
    const [first] = this.conversations;
    if (first) await this.attempt('go to the first conversation', () => this.open(first));
    // Waits until the previous page was removed.
    await this.page.waitForTimeout(3000);
    const browser = await this.page.context().newCDPSession(this.page);
    await emptyRecords(browser);
    await browser.send('HeapProfiler.collectGarbage');
    const { usedSize } = await browser.send('Runtime.getHeapUsage');
    await browser.detach();
    return usedSize / MB;
  }
}

/** Empties the app's log and its record of calls. Both grow until they are full, which would look like a leak. */
async function emptyRecords(browser: CDPSession): Promise<void> {
  const { result } = await browser.send('Runtime.evaluate', { expression: 'Array.prototype' });
  const { objects } = await browser.send('Runtime.queryObjects', {
    prototypeObjectId: result.objectId ?? '',
  });
  const { exceptionDetails } = await browser.send('Runtime.callFunctionOn', {
    objectId: objects.objectId,
    functionDeclaration: `function () {
      for (const list of this) {
        const entry = list[0];
        const isLine = typeof entry === 'string' && /^\\d\\d:\\d\\d:\\d\\d\\.\\d{3} /.test(entry);
        if (isLine || entry?.span || entry?.uiEvent) list.length = 0;
      }
    }`,
  });
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description);
}
