import type { StackRouter } from './runConversationNav';

/** A router that records each call as one line. Its stack begins with the first push. */
export function notingRouter(): StackRouter & { calls: string[] } {
  const calls: string[] = [];
  let stacked = false;
  const note = (verb: string, stacks?: boolean) => (target?: unknown) => {
    calls.push(`${verb} ${typeof target === 'object' ? JSON.stringify(target) : (target ?? '')}`.trim());
    stacked = stacks ?? stacked;
  };
  return {
    calls,
    canDismiss: () => stacked,
    push: note('push', true),
    navigate: note('navigate'),
    replace: note('replace'),
    setParams: note('setParams'),
    dismissTo: note('dismissTo', false),
    dismissAll: note('dismissAll', false),
  };
}
