/** Groups a machine's hook points in the order of an agent's work. */
import type { HookPoint } from '@/sync/hostPlugins/hookPoints';
import { t } from '@/text';

const HOOK_GROUPS = [
  { id: 'session', events: ['SessionStart', 'SessionEnd'] },
  { id: 'turn', events: ['UserPromptSubmit', 'Stop', 'StopFailure'] },
  { id: 'tool', events: ['PreToolUse', 'PostToolUse', 'PostToolUseFailure'] },
  { id: 'subagent', events: ['SubagentStart', 'SubagentStop'] },
  { id: 'compact', events: ['PreCompact', 'PostCompact'] },
  { id: 'other', events: ['Notification', 'PermissionRequest'] },
] as const;

type KnownEvent = (typeof HOOK_GROUPS)[number]['events'][number];

export type HookGroup = { id: (typeof HOOK_GROUPS)[number]['id']; points: HookPoint[] };

const KNOWN_EVENTS: ReadonlySet<string> = new Set(HOOK_GROUPS.flatMap(({ events }) => events));

/** Events that only newer machines know come last. */
export function groupHookPoints(points: readonly HookPoint[]): HookGroup[] {
  const groups = HOOK_GROUPS.map(({ id, events }) => ({
    id,
    points: [
      ...events.flatMap((event) => points.find((point) => point.event === event) ?? []),
      ...(id === 'other' ? points.filter(({ event }) => !isKnownEvent(event)) : []),
    ],
  }));
  return groups.filter((group) => group.points.length > 0);
}

export function hookEventDescription(event: string): string | null {
  return isKnownEvent(event) ? t(`settingsHooks.events.${event}`) : null;
}

export function hookHandlerLabel(type: string): string {
  switch (type) {
    case 'command':
    case 'agent':
    case 'prompt':
      return t(`settingsHooks.handlers.${type}`);
    default:
      return type;
  }
}

function isKnownEvent(event: string): event is KnownEvent {
  return KNOWN_EVENTS.has(event);
}
