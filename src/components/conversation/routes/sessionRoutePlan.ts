/** Decides what the URL of a conversation shows: the conversation itself, or a redirect to where it belongs. */
import { conversationNavigation } from '@/components/navigation/conversationNavigation';
import type { WobbaHomeMode } from '@/sync/personas/homeMode';
import { lineageWobbaOf, threadOwnerOfConversation, wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import type { OpenThreadRef, ThreadsByWobba, WobbaRecord } from '@/sync/personas/wobbaRecords';
import type { StorageState } from '@/sync/store/types';

/** After this time, the conversation shows on its own page, even if the personas haven't loaded. */
export const SESSION_REROUTE_GRACE_MS = 4000;

export type SessionRouteInput = {
  id: string;
  split: boolean;
  mode: WobbaHomeMode;
  /** Another conversation continues this one. */
  hasTail: boolean;
  /** `SESSION_REROUTE_GRACE_MS` have passed. */
  isGraceOver: boolean;
  /** The machine that the URL names. */
  machineId: string | undefined;
  /** The machine whose personas are loaded. */
  wobbaMachineId: string | null;
  wobbas: readonly WobbaRecord[];
  rootWobbaId: string | null;
  threadsByWobba: ThreadsByWobba;
  sessionsById: StorageState['sessions'];
};

export type SessionRoutePlan =
  | { kind: 'phone-home'; session: string; wobba: string | undefined }
  | { kind: 'resolving' }
  | { kind: 'reroute'; href: string; openThread: OpenThreadRef | null }
  | { kind: 'page' };

/** A path without a route. With the real path, the result could be that the conversation is already open. */
const NOWHERE = '/__compat__';

export function sessionRoutePlan(input: SessionRouteInput): SessionRoutePlan {
  const { id, split, mode, hasTail, isGraceOver, machineId, wobbaMachineId, wobbas } = input;
  // An earlier conversation of a chain shows on its own page.
  if (hasTail) return { kind: 'page' };
  if (!split) {
    const wobba = wobbaOfConversation(id, wobbas);
    return { kind: 'phone-home', session: wobba ? '' : id, wobba: wobba?.id };
  }
  if (mode === 'pending') return { kind: isGraceOver ? 'page' : 'resolving' };
  const isOtherMachine = !!machineId && !!wobbaMachineId && machineId !== wobbaMachineId;
  if (mode === 'legacy' || isOtherMachine) return { kind: 'page' };
  if (wobbas.length === 0) return { kind: isGraceOver ? 'page' : 'resolving' };

  if (!belongsToPersona(input)) return { kind: 'page' };
  const target = conversationNavigation(id, {
    ...input,
    wide: true,
    pathname: NOWHERE,
    wobbaMode: true,
    otherMachine: false,
  });
  if (target.action !== 'push' || target.href.startsWith('/session/')) return { kind: 'page' };
  return { kind: 'reroute', href: target.href, openThread: target.openThread ?? null };
}

/** A home can show any other conversation, too, but that conversation's URL would be lost when the page reloads. */
function belongsToPersona({ id, wobbas, threadsByWobba, sessionsById }: SessionRouteInput): boolean {
  return (
    !!threadOwnerOfConversation(id, threadsByWobba) ||
    !!wobbaOfConversation(id, wobbas) ||
    !!lineageWobbaOf(id, wobbas, threadsByWobba, sessionsById)
  );
}
