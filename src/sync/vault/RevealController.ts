/** Holds the one vault value that is on screen, and hides it after a while. */
import { type Clock, systemClock } from '@/utils/clock';

export type RevealedValue = { id: string; value: string };

export const REVEAL_TTL_MS = 30_000;

export class RevealController {
  state: RevealedValue | null = null;
  #callOff = () => {};

  constructor(
    private readonly onChange: (revealed: RevealedValue | null) => void,
    private readonly clock: Pick<Clock, 'after'> = systemClock,
    private readonly ttlMs = REVEAL_TTL_MS,
  ) {}

  show(id: string, value: string): void {
    // Without this, the timer of the former value would hide the new one too early: shown at 20
    // seconds, it would vanish at 30 instead of 50.
    this.#callOff();
    this.state = { id, value };
    this.#callOff = this.clock.after(this.ttlMs, () => this.hideAll());
    this.onChange(this.state);
  }

  hide(id: string): void {
    if (this.state?.id === id) this.hideAll();
  }

  hideAll(): void {
    this.#callOff();
    // When nothing is shown, `onChange` isn't called, so hiding twice reports only one change.
    if (!this.state) return;
    this.state = null;
    this.onChange(null);
  }
}
