/**
 * Decides which conversation screens in the stack keep their pages mounted. Each page has a live transcript, a composer
 * and polls.
 */
import { createListeners } from '@/utils/listeners';

export const DEFAULT_MOUNTED_SESSION_PAGES = 3;

/** Screens are identified by their route key, since the stack may contain a conversation twice. */
export class SessionMountLru {
  /** Most recently focused first. */
  private order: readonly string[] = [];
  private readonly listeners = createListeners('sessionMountLru');

  constructor(private readonly capacity = DEFAULT_MOUNTED_SESSION_PAGES) {}

  focus(key: string): void {
    if (this.order[0] !== key) this.change([key, ...this.order.filter((other) => other !== key)]);
  }

  remove(key: string): void {
    if (this.order.includes(key)) this.change(this.order.filter((other) => other !== key));
  }

  /** True for a screen that was never focused, since the user may be waiting for its page. */
  isMounted(key: string): boolean {
    return this.order.indexOf(key) < this.capacity;
  }

  subscribe = (listener: () => void): (() => void) => this.listeners.subscribe(listener);

  private change(order: readonly string[]): void {
    this.order = order;
    this.listeners.emit();
  }
}

export const sessionMountLru = new SessionMountLru();
