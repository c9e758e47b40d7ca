/** Which of the stacked conversation screens keep their pages: each holds a live transcript, a composer and its polls. */
import { createListeners } from '@/utils/listeners';

export const DEFAULT_MOUNTED_SESSION_PAGES = 3;

/** Screens are known by the navigator's key of each: one conversation may lie in the stack twice. */
export class SessionMountLru {
  /** The most recently focused first. */
  private order: readonly string[] = [];
  private readonly listeners = createListeners('sessionMountLru');

  constructor(private readonly capacity = DEFAULT_MOUNTED_SESSION_PAGES) {}

  focus(key: string): void {
    if (this.order[0] !== key) this.change([key, ...this.order.filter((other) => other !== key)]);
  }

  remove(key: string): void {
    if (this.order.includes(key)) this.change(this.order.filter((other) => other !== key));
  }

  /** A screen that was never focused is: its page may be what the user waits for. */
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
