/** How the state of a vendor's subscription is shown, and what can be done about it. */
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import type { SubscriptionStatus } from './subscriptionOps';

/**
 * This vendor has texts of its own for nearly every state. It isn't among the terminal vendors, so
 * needsTerminalSignIn is false for it in either mode.
 */
const ANTIGRAVITY = 'antigravity';

/** The machine can open the sign-in of their own tools in a terminal. */
const TERMINAL_VENDORS: ReadonlySet<string> = new Set(['claude', 'codex']);

export type SubscriptionView = {
  /**
   * "attention" means signed in but not connected; "unknown" covers a missing status as well as a
   * tool that is signed out.
   */
  tone: 'good' | 'attention' | 'bad' | 'unknown';
  title: string;
  hint: string;
  /** The hint says what went wrong. */
  isError: boolean;
  /** The button beside the test. "guided" leads through it in a conversation. */
  action: { kind: 'disconnect' | 'connect' | 'guided'; label: string; disabled: boolean };
};

export function subscriptionView(
  vendor: string,
  status: SubscriptionStatus | undefined,
  authMode: 'agent' | 'terminal',
): SubscriptionView {
  // An error takes the place of the usual hint but doesn't change the tone. With an error and no
  // `reachable`, the tone still follows from the other fields.
  return {
    tone: toneOf(status),
    title: titleOf(vendor, status),
    hint: status?.error ? failureWords(status.error) : hintOf(vendor, status),
    isError: !!status?.error,
    action: actionOf(vendor, status, authMode),
  };
}

/** Whether connecting begins with the sign-in of the vendor's own tool. */
export function needsTerminalSignIn(
  vendor: string,
  { loggedIn }: SubscriptionStatus,
  authMode: 'agent' | 'terminal',
): boolean {
  return !loggedIn && authMode === 'terminal' && TERMINAL_VENDORS.has(vendor);
}

function toneOf(status: SubscriptionStatus | undefined): SubscriptionView['tone'] {
  if (!status) return 'unknown';
  const { installed, reachable, connected, loggedIn } = status;
  // Compared with false on purpose: undefined means not known, and must not look like a failure.
  // This comes before `connected`, so a connected subscription whose test failed is "bad", not
  // "good".
  if (installed === false || reachable === false) return 'bad';
  if (reachable || connected) return 'good';
  return loggedIn ? 'attention' : 'unknown';
}

/**
 * Names the first step that is still open, in the order tool, sign-in, connection, test. Signed in
 * but not connected thus gives "notConnected", whatever a test has said.
 */
function titleOf(vendor: string, status: SubscriptionStatus | undefined): string {
  const isAntigravity = vendor === ANTIGRAVITY;
  if (status?.installed === false) {
    const cli = vendor === 'claude' ? 'claude' : 'codex';
    return isAntigravity ? t('i18nOther.antigravityMissing') : t('i18nOther.cliMissing', { cli });
  }
  if (!status?.loggedIn) return t(isAntigravity ? 'i18nOther.antigravityLoggedOut' : 'i18nOther.loggedOut');
  if (!status.connected) return t('i18nOther.notConnected');
  // Has to precede the last line, where an undefined `reachable` would read as a failed test.
  if (status.reachable === undefined) return t('i18nOther.connectionUntested');
  return t(status.reachable ? 'i18nOther.apiReachable' : 'i18nOther.apiUnreachable');
}

/**
 * Used only when the status has no error.
 */
function hintOf(vendor: string, status: SubscriptionStatus | undefined): string {
  const isAntigravity = vendor === ANTIGRAVITY;
  if (status?.reachable) {
    return t(isAntigravity ? 'i18nOther.antigravityConnected' : 'i18nOther.subscriptionReady');
  }
  if (isAntigravity) return t('i18nOther.antigravityLoginHint');
  return t(vendor === 'claude' ? 'i18nOther.keychainHint' : 'i18nOther.subscriptionConnectHint');
}

/**
 * Connected is asked first, so disconnecting stays possible even when the tool is missing.
 * Otherwise a signed-in tool needs only to be connected, and the mode matters just for one that is
 * signed out: "agent" leads to "guided", "terminal" to "connect".
 */
function actionOf(
  vendor: string,
  status: SubscriptionStatus | undefined,
  authMode: 'agent' | 'terminal',
): SubscriptionView['action'] {
  const isAntigravity = vendor === ANTIGRAVITY;
  if (status?.connected) {
    const label = t(isAntigravity ? 'i18nOther.disconnect' : 'i18nOther.signOut');
    return { kind: 'disconnect', label, disabled: false };
  }
  // Only a tool known to be missing disables the button; where `installed` is undefined, it stays
  // usable.
  const disabled = status?.installed === false;
  if (status?.loggedIn) {
    const label = t(isAntigravity ? 'i18nOther.connectNorvo' : 'i18nOther.authorizeRead');
    return { kind: 'connect', label, disabled };
  }
  return authMode === 'terminal'
    ? { kind: 'connect', label: t('i18nOther.connectAccount'), disabled }
    : { kind: 'guided', label: t('skills.pluginConnectGuided'), disabled };
}
