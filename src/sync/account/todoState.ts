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

export type TodoState = {
  todos: Record<string, TodoItem>;
  undoneOrder: string[];
  doneOrder: string[];
  /** The version of each stored entry as last read. */
  versions: Record<string, number>;
};
