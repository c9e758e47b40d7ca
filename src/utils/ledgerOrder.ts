type Place = { seq?: number | null; createdAt?: number };

/**
 * Sorts what a machine wrote, the oldest first. Where both have a place in its ledger, that decides: the machine's clock may
 * have been set back between them.
 */
export function inLedgerOrder(a: Place, b: Place): number {
  return a.seq != null && b.seq != null ? a.seq - b.seq : (a.createdAt ?? 0) - (b.createdAt ?? 0);
}
