/** Places the records of sub-agents under the task calls that started them. */
import type { NormalizedMessage } from '../records/normalizedMessage';

export type TracerState = {
  /** The record that holds each task call. */
  toolIdToTaskId: Map<string, string>;
  /** The record of the latest task call with this prompt. */
  promptToTaskId: Map<string, string>;
  /** The side chain of each stream element placed so far. */
  uuidToSidechainId: Map<string, string>;
  /** Records that wait for their parent element, by its id. */
  orphanMessages: Map<string, NormalizedMessage[]>;
  /** Records already passed on. */
  processedIds: Set<string>;
};
