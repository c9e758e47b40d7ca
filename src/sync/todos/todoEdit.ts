/** A change that the user makes to a todo: how it looks in the list, and what it writes over what is stored. */
import { isJsonObject, parseJson } from '@/utils/json';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import type { TodoItem, TodoOrders, TodoState } from '../account/todoState';
import type { KvItem, KvMutation } from '../api/apiKv';
import { getTodoKey, TODO_INDEX_KEY, TodoOrderIndexSchema } from './todoRecords';

export type TodoGroup = 'undone' | 'done';

export type TodoEdit = {
  /** The todo after the change; a deleted one as it was before. */
  todo: TodoItem;
  /** What the change sets in the record. Null deletes the record; without fields it stays as it is. */
  fields?: Partial<TodoItem> | null;
  /** Where the todo goes; an index behind the end appends it. Null takes it out; without a place it stays where it is. */
  place?: { group: TodoGroup; index: number } | null;
  /** Its record has never been written. */
  isNew?: boolean;
  /** The version of the record that the user has changed. */
  seenVersion?: number;
};

const NEW_KEY_VERSION = -1;

/** Can be applied again to a list that has the change already. */
export function applyTodoEdit(list: TodoState, { todo, fields, place }: TodoEdit): TodoState {
  const { id } = todo;
  const current = list.todos.get(id) ?? todo;
  const todos =
    fields === null ? withoutEntry(list.todos, id) : withEntry(list.todos, id, { ...current, ...fields });
  return { ...list, todos, ...(place !== undefined && moveTodo(list, id, place)) };
}

function moveTodo({ undoneOrder, doneOrder }: TodoOrders, id: string, place: TodoEdit['place']): TodoOrders {
  const orders = {
    undone: undoneOrder.filter((other) => other !== id),
    done: doneOrder.filter((other) => other !== id),
  };
  if (place) orders[place.group].splice(place.index, 0, id);
  return { undoneOrder: orders.undone, doneOrder: orders.done };
}

/** What other devices have changed in the record and in the order stays. Empty when the record says the same already. */
export function todoEditMutations(
  edit: TodoEdit,
  stored: { record: KvItem | null; index: KvItem | null },
  seenVersion: number | undefined,
): KvMutation[] {
  const { todo, fields, place } = edit;
  const key = getTodoKey(todo.id);
  const mutations: KvMutation[] = [];
  if (fields === null) {
    mutations.push({ key, value: null, version: seenVersion ?? 0 });
  } else if (fields) {
    const record = parseJson(stored.record?.value);
    const hasTitle = fields.title !== undefined && isJsonObject(record) && record.title === fields.title;
    if (hasTitle && place === undefined) return [];
    const value = JSON.stringify(isJsonObject(record) ? { ...record, ...fields } : todo);
    mutations.push({ key, value, version: stored.record?.version ?? NEW_KEY_VERSION });
  }
  if (place !== undefined) {
    const { undoneOrder, completedOrder, ...rest } =
      TodoOrderIndexSchema.safeParse(parseJson(stored.index?.value)).data ?? TodoOrderIndexSchema.parse({});
    const moved = moveTodo({ undoneOrder, doneOrder: completedOrder }, todo.id, place);
    const index = { ...rest, undoneOrder: moved.undoneOrder, completedOrder: moved.doneOrder };
    mutations.push({
      key: TODO_INDEX_KEY,
      value: JSON.stringify(index),
      version: stored.index?.version ?? NEW_KEY_VERSION,
    });
  }
  return mutations;
}
