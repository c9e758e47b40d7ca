/** Decides whether reaching the top of the chat loads an older page by itself: one pull upwards brings one page. */
import {
  AUTO_LOAD_OLDER_COOLDOWN_MS,
  AUTO_LOAD_OLDER_REARM_MIN_PX,
  AUTO_LOAD_OLDER_REARM_VIEWPORTS,
} from '@/sync/transcript/transcriptLimits';

export type AutoLoadOlderState = {
  armed: boolean;
  /** When an older page was last requested, automatically or by hand. */
  lastRequestAt: number;
};

type AutoLoadInput = { hasOlderMessages: boolean; isLoadingOlder: boolean; following: boolean; now: number };

type AutoLoadDenial = 'no-older-history' | 'already-loading' | 'following-tail' | 'not-rearmed' | 'cooldown';

export function initialAutoLoadOlderState(): AutoLoadOlderState {
  return { armed: true, lastRequestAt: 0 };
}

export function autoLoadOlderRearmDistancePx(viewportHeight: number): number {
  return Math.max(AUTO_LOAD_OLDER_REARM_MIN_PX, viewportHeight * AUTO_LOAD_OLDER_REARM_VIEWPORTS);
}

export function observeAutoLoadOlderScroll(
  state: AutoLoadOlderState,
  { distanceFromStart, viewportHeight }: { distanceFromStart: number; viewportHeight: number },
): AutoLoadOlderState {
  if (state.armed || distanceFromStart <= autoLoadOlderRearmDistancePx(viewportHeight)) return state;
  return { ...state, armed: true };
}

export function requestAutoLoadOlder(
  state: AutoLoadOlderState,
  input: AutoLoadInput,
): { state: AutoLoadOlderState; load: boolean; denied: AutoLoadDenial | null } {
  const denied = denialOf(state, input);
  return { state: denied ? state : noteOlderPageRequested(input.now), load: !denied, denied };
}

export function noteOlderPageRequested(now: number): AutoLoadOlderState {
  return { armed: false, lastRequestAt: now };
}

function denialOf(state: AutoLoadOlderState, input: AutoLoadInput): AutoLoadDenial | null {
  if (!input.hasOlderMessages) return 'no-older-history';
  if (input.isLoadingOlder) return 'already-loading';
  if (input.following) return 'following-tail';
  if (!state.armed) return 'not-rearmed';
  return input.now - state.lastRequestAt < AUTO_LOAD_OLDER_COOLDOWN_MS ? 'cooldown' : null;
}
