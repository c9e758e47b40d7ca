/**
 * Guards the one document that the user has approved. Its requests pass once it has loaded for the first time, has
 * offered its port with the ticket, and has answered a probe on it. A document that takes its place gets nothing.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { isJsonObject } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';

const PROBE_TIMEOUT_MS = 1500;

export type PublicPagePort = Pick<MessagePort, 'postMessage' | 'close' | 'onmessage'>;

type PublicPageDocumentParts = {
  /** Valid for a single offer. */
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

  /** Handles the offer of a port, which may come from someone who pretends to be the document. */
  offer(ticket: unknown, ports: readonly PublicPagePort[]): void {
    const [port] = ports;
    const isOurs = this.#live && !this.#port && this.#ticket !== '' && ticket === this.#ticket;
    if (!isOurs || !port || ports.length !== 1) {
      for (const refused of ports) refused.close();
      return;
    }
    this.#ticket = '';
    this.#port = port;
    port.onmessage = ({ data }) => this.#handleMessage(port, data);
    if (this.#loads === 1) this.#challenge(port);
  }

  /** Handles a load event of the frame. After a second one, it shows another document. */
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

  #handleMessage(port: PublicPagePort, message: unknown): void {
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
