/**
 * The container in which the phone's share extension leaves what other apps share with this one. Browsers, the desktop
 * and Node have none.
 */
export type ShareInbox = {
  /** The records that this owner may see, as a JSON list; for '' those that a signed-out user may see. */
  list(owner: string): Promise<string>;
  /** Replaces the record of this id. */
  save(id: string, owner: string, json: string): Promise<unknown>;
  remove(id: string, owner: string): Promise<unknown>;
  /** Returns to the app that shared, and resolves to whether that worked. Missing where the system can't do this. */
  returnToSource?(): Promise<boolean>;
};

export function nativeShareInbox(): ShareInbox | null {
  return null;
}
