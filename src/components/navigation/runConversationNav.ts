/**
 * Navigates to conversations. The router writes the browser's history from the difference of two states, so `setParams`
 * and a navigation that follows it need a task each.
 */
import type { router } from 'expo-router';
import { createListeners } from '@/utils/listeners';
import { moveUser } from './backTrail';
import type { ConversationNavResult } from './conversationNavigation';

export type StackRouter = Pick<
  typeof router,
  'push' | 'navigate' | 'replace' | 'dismissTo' | 'dismissAll' | 'canDismiss' | 'setParams'
>;

/** Emits just before the app navigates to a conversation. */
export const conversationOpened = createListeners('conversationOpened');

export function runConversationNav(stack: StackRouter, result: ConversationNavResult): void {
  if (result.action === 'push') stack.push(result.href);
  else if (result.action === 'dismissTo') stack.dismissTo(result.href);
  else if (result.action === 'setParams') stack.setParams(result.params);
}

/** Opens a route beside the sidebar. It replaces all screens that are stacked there, so that the stack never grows. */
export function navigatePeer(
  stack: StackRouter,
  href: string,
  currentPath?: string | null,
): 'none' | 'root' | 'push' | 'reset-push' {
  if (currentPath === href) return 'none';
  if (!stack.canDismiss()) {
    stack.push(href);
    return 'push';
  }
  stack.dismissAll();
  if (href === '/') return 'root';
  stack.push(href);
  return 'reset-push';
}

/**
 * For conversations that are opened from outside the app. At most one screen that was opened this way stays
 * in the stack.
 */
export function navigateSingular(stack: StackRouter, href: string): void {
  moveUser(() => {
    stack.navigate(href, { dangerouslySingular: () => 'session' });
    return 'navigate';
  });
}
