import type { ComponentType } from 'react';

/** One completion for the word under the cursor. */
export type Suggestion = {
  /** Unique within its list. */
  key: string;
  /** What it inserts. */
  text: string;
  component: ComponentType;
};
