const ID_CHARS = 8;

/** What a person knows a machine by. */
export function machineName({
  id,
  metadata,
}: {
  id: string;
  metadata?: { displayName?: string | null; host?: string | null } | null;
}): string {
  return metadata?.displayName || metadata?.host || id.slice(0, ID_CHARS);
}
