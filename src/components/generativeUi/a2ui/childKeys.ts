/** Tells the children of a component apart, so that each keeps what the user is doing in it when others come and go. */
import { asJsonObject } from '@/utils/json';
import { itemText } from '../inline/uiValues';

/** A name that occurs again gets its index. */
export function uniqueNames(names: readonly unknown[]): string[] {
  const known = new Set<string>();
  return names.map((given, index) => addUnique(known, itemText(given), index));
}

function addUnique(known: Set<string>, name: string, index: number): string {
  if (known.has(name)) return addUnique(known, `${name} ${index}`, index);
  known.add(name);
  return name;
}

/** Precedes the id or key that an item has of its own. */
const OWN = '#';

/** Returns a function that returns the keys of a list's items, each time that the list has changed. */
export function createItemKeys() {
  /** By the items' names. */
  let keys: ReadonlyMap<string, string> = new Map();
  let lastWritten: readonly unknown[] = [];

  /** `written` is the list without the user's changes: an item without an id or a key is recognised by its content. */
  return (items: readonly unknown[], written: readonly unknown[]): string[] => {
    // While the user edits an item's key, it may be the same as another's.
    if (items.length !== keys.size || written !== lastWritten) {
      const names = items.map((item, index) => {
        const { id, key } = asJsonObject(item);
        const own = id ?? key;
        return own == null ? (written[index] ?? index) : OWN + itemText(own);
      });
      keys = nextKeys(keys, uniqueNames(names));
      lastWritten = written;
    }
    return [...keys.values()];
  };
}

function nextKeys(
  before: ReadonlyMap<string, string>,
  names: readonly string[],
): ReadonlyMap<string, string> {
  const previous = [...before];
  const taken = new Set(before.values());
  const current = new Set(names);
  return new Map(
    names.map((name, index) => {
      const [oldName = '', oldKey] = previous[index] ?? [];
      // The agent has changed the content of the item at this place.
      const isSameItem = !name.startsWith(OWN) && !current.has(oldName);
      const key = before.get(name) ?? (isSameItem ? oldKey : undefined);
      return [name, key ?? addUnique(taken, name, index)];
    }),
  );
}
