/**
 * Someone at one window, who goes from conversation to conversation, sends a message in each, and leaves the next one half
 * written. What they see that is not right stands in `problems`.
 */
import { appendFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { chatList } from '../support/chatList';
import { shown } from '../support/page';
import { clickInSidebar } from '../support/sidebar';

export type Conversation = { machineId: string; sessionId: string };

const SCREENSHOTS = 'dist/reports/soak';
/** No more are sent where this many wait already, or an agent would have work for hours. */
const WAITING_MAX = 2;
const MB = 1_000_000;

export class Writer {
  readonly problems: string[] = [];
  /** By conversation, in the order in which they were sent. */
  readonly #sent = new Map<string, string[]>();
  /** Where such a message lands depends on when it was sent again. */
  readonly #sentAgain = new Set<string>();
  readonly #drafts = new Map<string, string>();
  #machineId: string;
  #count = 0;

  constructor(
    readonly name: string,
    readonly page: Page,
    readonly conversations: readonly Conversation[],
  ) {
    this.#machineId = conversations[0]?.machineId ?? '';
    this.overhear(); // DEBUG
  }

  overhear() {
    const file = `/tmp/soak/${this.name}.log`;
    rmSync(file, { force: true });
    const say = (mark: string, text: string) =>
      appendFileSync(file, `${new Date().toISOString().slice(14, 23)} ${mark} ${text.slice(0, 600)}\n`);
    this.page.on('websocket', (socket) => {
      say('=', 'opened');
      socket.on('close', () => say('=', 'closed'));
      socket.on('framesent', ({ payload }) => say('>', String(payload)));
      socket.on('framereceived', ({ payload }) => say('<', String(payload)));
    });
    this.page.on('framenavigated', (frame) => say('@', frame.url()));
    this.page.on('console', (line) => say('#', line.text()));
    this.log = say;
  }
  log = (_mark: string, _text: string) => {};

  get sentCount(): number {
    return this.#count;
  }

  async write(until: number): Promise<void> {
    while (Date.now() < until) {
      for (const conversation of this.conversations) {
        if (Date.now() < until)
          await this.attempt(`write in ${conversation.sessionId}`, () => this.#writeIn(conversation));
      }
    }
  }

  /** Goes there by the sidebar. False while its computer can't be chosen. */
  async open({ machineId, sessionId }: Conversation): Promise<boolean> {
    this.log('*', `open ${sessionId}`);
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

  /** On a phone it is a drawer, which makes what lies beside it inert. */
  async #openSidebar(): Promise<void> {
    const button = shown(this.page, 'open-drawer').and(this.page.locator(':not([inert] *)'));
    if (await button.isVisible()) await button.click();
  }

  async #writeIn(conversation: Conversation): Promise<void> {
    if (!(await this.open(conversation))) return;
    await this.checkDraft(conversation);
    await this.sendFailedAgain();
    const { sessionId } = conversation;
    if ((await shown(this.page, /^queued-message-/).count()) >= WAITING_MAX) return;
    const text = `essay 1500, ${this.name} ${++this.#count}`;
    await this.#send(text);
    this.#sent.set(sessionId, [...(this.#sent.get(sessionId) ?? []), text]);
    const draft = `After ${this.#count} I wonder`;
    await shown(this.page, 'chat-composer').fill(draft);
    this.#drafts.set(sessionId, draft);
  }

  /** Presses again, as people do, when the words are still there: a browser that is busy may swallow a press. */
  async #send(text: string): Promise<void> {
    const field = shown(this.page, 'chat-composer');
    await field.fill(text);
    while ((await field.inputValue()) === text) {
      await shown(this.page, 'chat-send').click();
      await this.page.waitForTimeout(500);
    }
  }

  async checkDraft({ sessionId }: Conversation): Promise<void> {
    const kept = await shown(this.page, 'chat-composer').inputValue();
    const draft = this.#drafts.get(sessionId) ?? '';
    if (kept !== draft) await this.note(`the draft "${draft}" in ${sessionId} has become "${kept}"`);
  }

  async sendFailedAgain(): Promise<void> {
    const failed = chatList(this.page)
      .getByTestId('user-message')
      .filter({ has: this.page.getByTestId('message-failed') });
    while (await failed.count()) {
      const message = failed.first();
      const [text = ''] = (await message.innerText()).trim().split('\n');
      this.#sentAgain.add(text);
      await message.hover();
      await message.getByTestId('user-message-resend').click();
      await message.getByText(text).waitFor({ state: 'detached' });
    }
  }

  sentTo({ sessionId }: Conversation): readonly string[] {
    return this.#sent.get(sessionId) ?? [];
  }

  wasSentOnce = (text: string): boolean => !this.#sentAgain.has(text);

  /** What can't be done is a problem, and no reason to stop. */
  async attempt(what: string, act: () => Promise<unknown>): Promise<void> {
    try {
      await act();
    } catch (error) {
      await this.note(`could not ${what}: ${String(error).split('\n', 1)}`);
    }
  }

  async noteDifference(problem: string, found: readonly string[], wanted: readonly string[]): Promise<void> {
    const length = Math.max(found.length, wanted.length);
    const at = Array.from({ length }, (_, index) => found[index] === wanted[index]).indexOf(false);
    if (at < 0) return;
    const [a = 'nothing', b = 'nothing'] = [found[at], wanted[at]];
    let same = 0;
    while (same < a.length && a[same] === b[same]) same += 1;
    const from = Math.max(0, same - 10);
    const part = (text: string) => JSON.stringify(text.slice(from, from + 60));
    await this.note(`${problem}: number ${at + 1} of ${length} has ${part(a)} and not ${part(b)}`);
  }

  async note(problem: string): Promise<void> {
    const path = join(SCREENSHOTS, `${this.name}-${this.problems.length + 1}.png`);
    this.problems.push(`${this.name}: ${problem} (${path})`);
    console.log(new Date().toISOString().slice(14, 21), this.problems.at(-1));
    await this.page.screenshot({ path }).catch(() => {});
  }

  /** Of what is still in use. */
  async heapMb(): Promise<number> {
    const browser = await this.page.context().newCDPSession(this.page);
    await browser.send('HeapProfiler.collectGarbage');
    const { usedSize } = await browser.send('Runtime.getHeapUsage');
    await browser.detach();
    return usedSize / MB;
  }
}
