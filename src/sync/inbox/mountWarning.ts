/**
 * Adds to a question before conversations are archived which sources deliver to them. Without any, the question stays as
 * it is. The home's menus ask this too, so the rest loads with the first question.
 */
export async function withMountWarning(
  question: string,
  machineId: string | null | undefined,
  isArchivedThen: (sessionId: string) => boolean,
): Promise<string> {
  if (!machineId) return question;
  // The question itself must not depend on a network.
  const module = await import('./archivedMounts').catch(() => null);
  const warning = await module?.mountWarning(machineId, isArchivedThen);
  return [question, warning].filter(Boolean).join('\n\n');
}
