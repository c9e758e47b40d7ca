/** The account's todo list as the app holds it. */

export type TodoItem = {
  id: string;
  title: string;
  done: boolean;
  createdAt: number;
  updatedAt: number;
  completedAt?: number;
  linkedSessions: Record<string, { title: string; linkedAt: number }>;
};

export type TodoOrders = {
  undoneOrder: readonly string[];
  doneOrder: readonly string[];
};

export type TodoState = TodoOrders & {
  todos: ReadonlyMap<string, TodoItem>;
  /** The version of each stored key as last seen. */
  versions: ReadonlyMap<string, number>;
};
