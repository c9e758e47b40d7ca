/** Decides which pages are left when the user switches to another machine. */

export type MachineChoice = { machineId: string | null; selectedFilter: string | null };

const HOME = { pathname: '/', params: { session: '' } } as const;

/** A machine that becomes known or unknown is not a switch. */
export function machineSwitched(previous: MachineChoice, next: MachineChoice): boolean {
  const differ = (a: string | null, b: string | null) => Boolean(a && b) && a !== b;
  return differ(previous.machineId, next.machineId) || differ(previous.selectedFilter, next.selectedFilter);
}

/**
 * Returns the list on screen if its address names a machine, since it would stay with that machine after a
 * switch. Returns null for other pages.
 */
export function listOfNamedMachine(
  path: string,
  { machineId }: Readonly<Record<string, unknown>>,
): string | null {
  const [, list = null] = /^(\/inbox|\/skills|\/agent|\/settings\/scheduled-tasks)(?:\/|$)/.exec(path) ?? [];
  return machineId ? list : null;
}

/** Returns null if the screen shows no conversation of a machine. */
export function machineSwitchHomeHref(
  path: string,
  { session, wobba }: Readonly<Record<string, unknown>>,
): typeof HOME | null {
  const showsConversation =
    (path || '/') === '/'
      ? [session, wobba].some((value) => typeof value === 'string' && value !== '')
      : /^\/(wobba|session)\//.test(path);
  return showsConversation ? HOME : null;
}
