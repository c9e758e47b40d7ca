/** The entries that plugins and the user have declared, but that this app has no place for. */
import { asText, isJsonObject } from '@/utils/json';
import { isRegisteredSlot, slotAcceptsTarget } from './slotRegistry';
import { objectsIn, type UserSlots } from './slotState';

export type SlotDiagnostic = {
  source: 'plugin' | 'user';
  /** The plugin's id, or the name of the user's definition. */
  owner: string;
  entryId: string;
  slot: string;
  reason: 'unregistered' | 'target-not-accepted';
};

/** An author may have written anything. */
type DeclaredEntry = { id?: unknown; slot?: unknown; target?: unknown };

/**
 * Disabled plugins and disabled entries of the user are left out, as they aren't meant to show.
 * Plugins keep their given order, then the user's definitions follow.
 */
export function slotDiagnostics(
  slots: UserSlots,
  plugins: readonly { id: string; enabled: boolean; entries: readonly DeclaredEntry[] }[],
): SlotDiagnostic[] {
  const ofPlugins = plugins
    .filter(({ enabled }) => enabled)
    .flatMap(({ id, entries }) => check('plugin', id, entries));
  // Sorted by name, so that the result doesn't depend on the order in which the definitions
  // entered the map.
  const ofUser = [...slots]
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([slug, { manifest }]) =>
      check(
        'user',
        slug,
        objectsIn(manifest?.entries).filter(({ disabled }) => disabled !== true),
      ),
    );
  return [...ofPlugins, ...ofUser];
}

function check(
  source: SlotDiagnostic['source'],
  owner: string,
  entries: readonly DeclaredEntry[],
): SlotDiagnostic[] {
  // An entry whose id isn't text is skipped, since a diagnostic couldn't name it.
  return entries.flatMap(({ id, slot, target }) => {
    const reason = reasonNotShown(slot, target);
    return typeof id === 'string' && reason
      ? [{ source, owner, entryId: id, slot: asText(slot), reason }]
      : [];
  });
}

/**
 * The slot is checked first, so an entry with both an unknown slot and a bad target is reported as
 * unregistered. A target without a textual kind counts as not accepted.
 */
function reasonNotShown(slot: unknown, target: unknown): SlotDiagnostic['reason'] | null {
  if (!isRegisteredSlot(slot)) return 'unregistered';
  const kind = isJsonObject(target) ? target.kind : undefined;
  return typeof kind === 'string' && slotAcceptsTarget(slot, kind) ? null : 'target-not-accepted';
}
