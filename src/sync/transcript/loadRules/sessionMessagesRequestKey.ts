/** The key is the same for the same parameters, whatever their order. */
export function sessionMessagesRequestKey(
  machineId: string,
  params: Readonly<Record<string, unknown>>,
): string {
  const sorted = Object.entries(params).sort(([a], [b]) => (a < b ? -1 : 1));
  return `${machineId}|${JSON.stringify(sorted)}`;
}
