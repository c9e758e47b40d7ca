/*
 * Queues words behind the screen reader's current speech and skips empty ones.
 */
import { AccessibilityInfo } from 'react-native';

export function announce(words: string): void {
  if (words) AccessibilityInfo.announceForAccessibilityWithOptions(words, { queue: true });
}
