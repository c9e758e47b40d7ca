/**
 * Splits a transcript into the parts that fold: runs of working steps, the images made on the way, and single messages.
 */
import type { AgentTextMessage, DisplayMessage } from '../reducer/reducerTypes';
import { isExecutionMessage, isToolExecutionImageMessage } from './toolClasses';

export type TimelineFold =
  | { kind: 'message'; message: DisplayMessage }
  | { kind: 'steps'; messages: DisplayMessage[] }
  | { kind: 'images'; messages: AgentTextMessage[] };

/** Images don't end a run: they follow it. */
export function foldTimeline(messages: readonly DisplayMessage[]): TimelineFold[] {
  const folds: TimelineFold[] = [];
  let steps: DisplayMessage[] = [];
  let images: AgentTextMessage[] = [];
  const flush = () => {
    if (steps.length > 0) folds.push({ kind: 'steps', messages: steps });
    if (images.length > 0) folds.push({ kind: 'images', messages: images });
    steps = [];
    images = [];
  };
  for (const message of messages) {
    if (isToolExecutionImageMessage(message)) {
      images.push(message);
    } else if (isExecutionMessage(message)) {
      steps.push(message);
    } else {
      flush();
      folds.push({ kind: 'message', message });
    }
  }
  flush();
  return folds;
}
