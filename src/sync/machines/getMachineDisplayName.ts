const ID_CHARS = 8;

/** The name under which the user knows a machine. */
export function getMachineDisplayName({
  id,
  metadata,
}: {
  id: string;
  metadata?: { displayName?: string | null; host?: string | null } | null;
}): string {
  return metadata?.displayName || metadata?.host || id.slice(0, ID_CHARS);
}
