/** Decides which screen the home shows to a user with access. */
import type { WobbaHomeMode } from '@/sync/personas/homeMode';

export type HomeScreen = 'wobba-home' | 'wobba-tabs' | 'conversation' | 'pending' | 'main';

export function decideHomeScreen({
  mode,
  split,
  session,
}: {
  mode: WobbaHomeMode;
  split: boolean;
  /** The route's parameter, or an empty string. */
  session: string;
}): HomeScreen {
  switch (mode) {
    case 'wobba':
      return split ? 'wobba-home' : 'wobba-tabs';
    case 'pending':
      return 'pending';
    case 'legacy':
      return !split && session ? 'conversation' : 'main';
  }
}

export function homeShowsConversation({ wobbaMode }: { wobbaMode: WobbaHomeMode }): boolean {
  return wobbaMode === 'wobba';
}

/** The router returns an array for a parameter that occurs twice. */
export function textParam(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
