/** Folds runs of the agent's working steps into one row, and the images made on the way into a strip. */
import type { AgentTextMessage, DisplayMessage, ToolState } from '../reducer/reducerTypes';
import type { ToolStep } from './toolStep';

/** A stored record from which members of a group were made. */
export type PersistedMessageUnit = {
  primaryId: string;
  /** The records that show the unit in full, the primary one first. */
  dependencyIds: string[];
};

export type ToolGroupSummary = {
  thinking: number;
  fileOps: number;
  searches: number;
  edits: number;
  shell: number;
  browser: number;
  memory: number;
  other: number;
  /** All members, also those of no family. */
  total: number;
};

export type ToolStepEntry = { id: string; step: ToolStep | null; state: ToolState };

export type ToolGroupItem = {
  kind: 'tool-group';
  id: string;
  createdAt: number;
  messages: DisplayMessage[];
  persistedMessageIds: string[];
  persistedMessageUnits: PersistedMessageUnit[];
  /** The details of the members can be fetched when the group is opened. */
  canLazyLoad: boolean;
  summary: ToolGroupSummary;
  steps: ToolStepEntry[];
};

export type ToolImageStrip = {
  kind: 'tool-image-strip';
  id: string;
  createdAt: number;
  messages: AgentTextMessage[];
};
