/** The app's own telemetry: sanitised event records, buffered in memory and sent in batches. */
import { secureRandomBytes } from '@/encryption/randomBytes';
import { clipText, FAILURE_TEXT_MAX_LENGTH, redactText } from './redact';

export const CLIENT_EVENTS_MAX_BATCH = 40;
export const CLIENT_EVENTS_MAX_BUFFER = 200;

const NAME_PATTERN = /^[a-z0-9_.:-]{1,64}$/;
const PROP_KEY_PATTERN = /^[a-zA-Z0-9_]{1,32}$/;
const DURATION_MAX_MS = 3_600_000;
const COUNT_MAX = 1_000_000;
const SCREEN_MAX_LENGTH = 128;
const PROPS_MAX = 12;
const PROP_TEXT_MAX_LENGTH = 200;
const USER_MAX_LENGTH = 64;

export type ClientEvent = {
  name: string;
  ok?: boolean;
  ms?: number;
  count?: number;
  error?: string;
  screen?: string;
  props?: Record<string, string | number | boolean>;
  /** Epoch milliseconds. */
  at?: number;
};

/** An event as callers report it. Properties that are no text, number or boolean are left out. */
export type ClientEventReport = Omit<ClientEvent, 'props'> & { props?: Readonly<Record<string, unknown>> };

export type ClientApp = { version: string; build: string; platform: string; os: string };

export type ClientEventBatch = { session: string; user?: string; app: ClientApp; events: ClientEvent[] };

export type ClientEventCallbacks = {
  send(batch: ClientEventBatch): Promise<void>;
  enabled(): boolean;
  user(): string | null;
  now?(): number;
};

/** Nothing when the event's name is not valid; a field that does not qualify is left out. */
export function sanitizeEvent(event: ClientEventReport): ClientEvent | null {
  const { name, ok, ms, count, error, screen, props, at } = event;
  if (typeof name !== 'string' || !NAME_PATTERN.test(name)) return null;
  const clean: ClientEvent = { name };
  if (typeof ok === 'boolean') clean.ok = ok;
  if (isFiniteNumber(ms)) clean.ms = wholeNumber(ms, DURATION_MAX_MS);
  if (isFiniteNumber(count)) clean.count = wholeNumber(count, COUNT_MAX);
  if (typeof error === 'string') clean.error = redactText(error, FAILURE_TEXT_MAX_LENGTH);
  if (typeof screen === 'string') clean.screen = clipText(screen, SCREEN_MAX_LENGTH);
  const cleanProps = sanitizeProps(props ?? {});
  if (cleanProps.length > 0) clean.props = Object.fromEntries(cleanProps);
  if (isFiniteNumber(at)) clean.at = wholeNumber(at, Number.MAX_SAFE_INTEGER);
  return clean;
}

export class ClientEvents {
  private buffer: ClientEvent[] = [];
  private sending: Promise<void> | null = null;

  constructor(
    private readonly app: ClientApp,
    private readonly callbacks: ClientEventCallbacks,
    private readonly session = createSessionId(),
  ) {}

  track(event: ClientEventReport): void {
    if (!this.callbacks.enabled()) return;
    const now = this.callbacks.now ?? Date.now;
    const clean = sanitizeEvent({ ...event, at: event.at ?? now() });
    if (!clean) return;
    this.buffer.push(clean);
    if (this.buffer.length > CLIENT_EVENTS_MAX_BUFFER) this.buffer.shift();
  }

  clear(): void {
    // A new list, so that a running flush that fails puts its events back into the old one.
    this.buffer = [];
  }

  pending(): number {
    return this.buffer.length;
  }

  /** Never fails; does nothing while another flush runs, which sends what is recorded meanwhile. */
  async flush(): Promise<void> {
    if (this.sending || this.buffer.length === 0) return;
    if (!this.callbacks.enabled()) return this.clear();
    this.sending = this.sendBuffer().finally(() => {
      this.sending = null;
    });
    await this.sending;
  }

  /** A flush that waits for the one that may be running already. */
  async finishFlush(): Promise<void> {
    await (this.sending ?? this.flush());
  }

  private async sendBuffer(): Promise<void> {
    while (this.buffer.length > 0) {
      const { buffer } = this;
      const events = buffer.splice(0, CLIENT_EVENTS_MAX_BATCH);
      const user = this.callbacks.user()?.slice(0, USER_MAX_LENGTH);
      try {
        await this.callbacks.send({ session: this.session, ...(user && { user }), app: this.app, events });
      } catch {
        // The next flush tries again, unless the user has opted out in the meantime.
        buffer.unshift(...events);
        buffer.splice(CLIENT_EVENTS_MAX_BUFFER);
        return;
      }
    }
  }
}

function sanitizeProps(props: Readonly<Record<string, unknown>>): [string, string | number | boolean][] {
  const kept: [string, string | number | boolean][] = [];
  for (const [key, value] of Object.entries(props)) {
    if (kept.length === PROPS_MAX) break;
    if (!PROP_KEY_PATTERN.test(key)) continue;
    if (typeof value === 'string') kept.push([key, redactText(value, PROP_TEXT_MAX_LENGTH)]);
    else if (typeof value === 'boolean' || isFiniteNumber(value)) kept.push([key, value]);
  }
  return kept;
}

function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value);
}

function wholeNumber(value: number, max: number): number {
  return Math.min(Math.max(Math.round(value), 0), max);
}

function createSessionId(): string {
  return Array.from(secureRandomBytes(8), (byte) => (byte % 36).toString(36)).join('');
}
