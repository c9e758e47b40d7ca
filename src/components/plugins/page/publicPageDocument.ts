/**
 * Guards the one document that the user has approved. It may ask for something once it has loaded a single time, has
 * offered its port with the ticket, and has answered on it that it stands. Whatever takes its place gets nothing.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { isJsonObject } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';

const PROBE_TIMEOUT_MS = 1500;

export type PublicPagePort = Pick<MessagePort, 'postMessage' | 'close' | 'onmessage'>;

type PublicPageDocumentParts = {
  /** Serves for one offer. */
  ticket: string;
  /** Called once, when the access ends without `close`. */
  revoked: () => void;
  call: (request: unknown, reply: (answer: object) => void) => void;
  timeoutMs?: number;
  clock?: Clock;
};

export class PublicPageDocument {
  readonly #parts: PublicPageDocumentParts;
  #ticket: string;
  #port: PublicPagePort | null = null;
  #live = true;
  #active = false;
  #loads = 0;
  #probe: string | null = null;
  #cancelTimer: (() => void) | null = null;

  constructor(parts: PublicPageDocumentParts) {
    this.#parts = parts;
    this.#ticket = parts.ticket;
  }

  /** The document, or anyone who pretends to be it, offers to talk. */
  offer(ticket: unknown, ports: readonly PublicPagePort[]): void {
    const [port] = ports;
    const isOurs = this.#live && !this.#port && this.#ticket !== '' && ticket === this.#ticket;
    if (!isOurs || !port || ports.length !== 1) {
      for (const refused of ports) refused.close();
      return;
    }
    this.#ticket = '';
    this.#port = port;
    port.onmessage = ({ data }) => this.#hear(port, data);
    if (this.#loads === 1) this.#challenge(port);
  }

  /** The frame has loaded something. A second time it is another document. */
  load(): void {
    if (!this.#live) return;
    this.#active = false;
    this.#loads += 1;
    if (this.#loads > 1) {
      this.#withdraw();
      return;
    }
    const { clock = systemClock, timeoutMs = PROBE_TIMEOUT_MS } = this.#parts;
    this.#cancelTimer = clock.after(timeoutMs, () => this.#withdraw());
    if (this.#port) this.#challenge(this.#port);
  }

  close(): void {
    this.#live = false;
    this.#active = false;
    this.#ticket = '';
    this.#probe = null;
    this.#stopTimer();
    this.#port?.close();
    this.#port = null;
  }

  #challenge(port: PublicPagePort): void {
    this.#probe = randomUUID();
    port.postMessage({ probe: this.#probe });
  }

  #hear(port: PublicPagePort, message: unknown): void {
    if (!this.#live || port !== this.#port || !isJsonObject(message)) return;
    if (message.departed) {
      this.#withdraw();
      return;
    }
    if (this.#probe && message.probe === this.#probe && message.loaded === true) {
      this.#probe = null;
      this.#stopTimer();
      this.#active = true;
      port.postMessage({ activate: true });
    }
    if (!this.#active || message.request === undefined) return;
    this.#parts.call(message.request, (reply) => {
      if (this.#live && this.#active && port === this.#port) port.postMessage({ reply });
    });
  }

  #withdraw(): void {
    if (!this.#live) return;
    this.close();
    this.#parts.revoked();
  }

  #stopTimer(): void {
    this.#cancelTimer?.();
    this.#cancelTimer = null;
  }
}
