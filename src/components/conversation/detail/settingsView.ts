/** Finds the session that the settings tab changes, and the choices that it shows. */

import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { textOf } from '@/utils/json';

const EFFORTS = ['default', 'low', 'medium', 'high', 'xhigh', 'max'] as const;
export const PERMISSIONS = ['default', 'acceptEdits', 'plan', 'bypassPermissions'] as const;

export type SettingsView = {
  modelId: string;
  effort: (typeof EFFORTS)[number];
  permission: (typeof PERMISSIONS)[number];
};

type Text = string | null | undefined;

/** Returns the newest conversation of a chain, since an older one is no longer running. */
export function conversationSettingsTarget(
  sessionId: string,
  ownChain: readonly string[] | null | undefined,
  persona: { chain?: readonly string[] | null; tail?: Text } = {},
): string {
  // The session's own chain wins over the persona's: for b in [a, b, c] the result is c, whatever
  // the tail is. If neither chain contains the session, or the persona has no tail, the session
  // itself is the target.
  if (ownChain?.includes(sessionId)) return ownChain.at(-1) ?? sessionId;
  return (persona.chain?.includes(sessionId) && persona.tail) || sessionId;
}

export function settingsView({
  session,
  wobba,
  defaultModelId,
}: {
  session?: { modelId?: Text; runtimeEffort?: Text; permissionMode?: Text } | null;
  wobba?: WobbaRecord | null;
  defaultModelId?: Text;
}): SettingsView {
  // A model of 'default' means that the session has made no choice. It becomes a falsy value, so
  // that `||` below moves on to the persona's profile and then to the default model.
  const ownModel = session?.modelId === 'default' ? '' : session?.modelId;
  return {
    modelId: ownModel || textOf(wobba?.profileId) || defaultModelId || 'default',
    effort: firstKnown(EFFORTS, session?.runtimeEffort, wobba?.reasoningEffort),
    permission: firstKnown(PERMISSIONS, session?.permissionMode, wobba?.permissionMode),
  };
}

/**
 * Takes the values in order of precedence and returns the first that is among the choices,
 * skipping missing and unknown ones. 'default' is itself a choice, so it ends the search too.
 */
function firstKnown<Choice extends string>(
  choices: readonly ['default', ...Choice[]],
  ...values: readonly unknown[]
): Choice | 'default' {
  for (const value of values) {
    const known = choices.find((choice) => choice === value);
    if (known) return known;
  }
  return 'default';
}
