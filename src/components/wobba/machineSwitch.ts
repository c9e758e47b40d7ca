/** When the pages of one machine are left because the user has turned to another. */

export type MachineChoice = { machineId: string | null; selectedFilter: string | null };

const HOME = { pathname: '/', params: { session: '' } } as const;

/** A machine that becomes known, or unknown, is no switch. */
export function machineSwitched(previous: MachineChoice, next: MachineChoice): boolean {
  const differ = (a: string | null, b: string | null) => Boolean(a && b) && a !== b;
  return differ(previous.machineId, next.machineId) || differ(previous.selectedFilter, next.selectedFilter);
}

/** The list on screen, if its address names a machine: it would stay with that one after a switch. Null for others. */
export function listOfNamedMachine(
  path: string,
  { machineId }: Readonly<Record<string, unknown>>,
): string | null {
  const [, list = null] = /^(\/skills|\/agent|\/settings\/scheduled-tasks)(?:\/|$)/.exec(path) ?? [];
  return machineId ? list : null;
}

/** Null where the screen shows nothing of a machine. */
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
