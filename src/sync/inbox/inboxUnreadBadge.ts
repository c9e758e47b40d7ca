/** How many of a machine's inbox rooms are unread. Today the app has no inbox, and counts none. */
export function useInboxUnreadBadge(_machineId: string, _enabled = true): number {
  return 0;
}
