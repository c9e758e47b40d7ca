/** The local time of time zones, stored as if it were UTC. */

export const ownTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

export function clockAt(time: number, timeZone: string): number {
  // Swedish dates have the ISO format.
  return Date.parse(`${new Date(time).toLocaleString('sv-SE', { timeZone })}Z`);
}

export function timeOfClock(clock: number, timeZone: string): number {
  // Summer time may begin or end between the first guess and the result.
  const guess = clock - (clockAt(clock, timeZone) - clock);
  return clock - (clockAt(guess, timeZone) - guess);
}
