/**
 * What the clocks of the server and of the machines show, learned from the times that they send. A time that one of them
 * wrote is compared only with its own clock: this device's may be off by minutes, or be set during use.
 */
import { systemClock } from './clock';

/** A machine's id, or the server. */
export type ClockOwner = string;

type Offset = {
  /** How far the clock is ahead of `systemClock`, which nobody sets. */
  ms: number;
  /** How far it was ahead of this device's clock when it was last heard of. */
  lastLead: number;
};

const offsets = new Map<ClockOwner, Offset>();

/**
 * A time that is further behind means that their clock was set back. If the message was only late, the next one corrects
 * that. A clock that is believed to be ahead would instead end new requests before the user sees them.
 */
const LATE_AT_MOST_MS = 30_000;

/** `theirs` is what their clock showed when they sent a message that has just arrived. The quickest one tells most. */
export function noteTime(whose: ClockOwner, theirs: number): void {
  const heard = theirs - systemClock.now();
  const known = offsets.get(whose)?.ms ?? heard;
  const ms = heard > known || heard < known - LATE_AT_MOST_MS ? heard : known;
  offsets.set(whose, { ms, lastLead: ms + systemClock.now() - Date.now() });
}

/** How far their clock is ahead of this device's, in milliseconds; undefined while unknown. */
export function leadOf(whose: ClockOwner): number | undefined {
  const offset = offsets.get(whose);
  return offset && offset.ms + systemClock.now() - Date.now();
}

/** What their clock shows, in whole milliseconds. While it is unknown, this device's stands for it. */
export function nowOf(whose: ClockOwner | null | undefined, now = Date.now()): number {
  const lead = leadOf(whose ?? '') ?? 0;
  // `systemClock` stands still while some devices sleep, after which every other clock seems to have fallen behind.
  const lastLead = offsets.get(whose ?? '')?.lastLead ?? lead;
  return Math.round(now + Math.max(lead, lastLead));
}

/** Whether this device's clock was set since their last message, or the device has slept. Only the next one tells which. */
export function isInDoubt(whose: ClockOwner): boolean {
  const lead = leadOf(whose) ?? 0;
  return Math.abs(lead - (offsets.get(whose)?.lastLead ?? lead)) > LATE_AT_MOST_MS;
}

/** Not while their clock is unknown: who sets a deadline also ends what it was set for. */
export function hasPassedFor(whose: ClockOwner | null, deadline: number, now = Date.now()): boolean {
  const lead = leadOf(whose ?? '');
  return lead !== undefined && deadline <= now + lead;
}

export function forgetOtherClocksForTests(): void {
  offsets.clear();
}
