/** A machine's active scheduled tasks, and those that need a look. Today the app shows no such tasks, and counts none. */
export function useScheduledBadge(_machineId: string): { count: number; attention: number } {
  return { count: 0, attention: 0 };
}
