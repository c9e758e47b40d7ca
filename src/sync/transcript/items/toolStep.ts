/** Says in a few words what one tool call did. */

export type ToolStepKind =
  | 'intent'
  | 'plan'
  | 'delegate'
  | 'memory'
  | 'search'
  | 'open'
  | 'operate'
  | 'view'
  | 'find'
  | 'read'
  | 'write'
  | 'edit'
  | 'run'
  | 'image'
  | 'computer'
  | 'skill'
  | 'other';

export type ToolStep = { kind: ToolStepKind; detail: string | null };
