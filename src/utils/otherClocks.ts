/** The clocks of the server and of the machines, any of which may be hours apart from this device's. */

/** How far each clock is ahead of this device's, in milliseconds, as its latest message has shown. */
const leads = new Map<string, number>();

/** `theirs` is the time at which a machine, or the `server`, has sent a message that has just arrived. */
export function noteTime(whose: string, theirs: number): void {
  leads.set(whose, theirs - Date.now());
}

/** What their clock shows. Until it is known, this device's stands for it. */
export function nowOf(whose: string | null | undefined, now = Date.now()): number {
  return now + (leads.get(whose ?? '') ?? 0);
}

/** Not while their clock is unknown: whoever sets a deadline also ends what it was set for. */
export function hasPassedFor(whose: string | null, deadline: number, now = Date.now()): boolean {
  return leads.has(whose ?? '') && deadline <= nowOf(whose, now);
}
