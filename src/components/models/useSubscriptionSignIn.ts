import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { modelsLocked } from '@/config/editionFeatures';
import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal/modalManager';
import { SignInCancelled, signInWithSubscriptionOAuth } from '@/sync/hostPlugins/subscriptionOAuth';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { openMobileOAuthWebView } from './SubscriptionOAuthWebViewModal';

type OpenPage = typeof openMobileOAuthWebView;

/**
 * The machines with a running sign-in. This can't be a component's state: the vendor's page replaces the
 * dialog that started the sign-in, and that dialog is mounted again before the sign-in has ended.
 */
const running = createStore<ReadonlySet<string>>(() => new Set());

const connectChatGPT = (machineId: string, openPage: OpenPage): Promise<unknown> =>
  signInWithSubscriptionOAuth(machineId, 'codex', 'codex', { openPage });

/**
 * Connects the user's subscription to a machine, one at a time. Failures are shown, unless the user has
 * cancelled.
 * @param connect by default, connects a ChatGPT subscription
 */
export function useSubscriptionSignIn(
  machineId: string | null | undefined,
  {
    connect = connectChatGPT,
    onConnected,
  }: {
    connect?: typeof connectChatGPT;
    /** Shows the new models. The sign-in counts as running until this has settled. */
    onConnected?: () => unknown;
  } = {},
): {
  /** Missing without a machine, and where the edition would list none of the subscription's models. */
  signIn: (() => Promise<void>) | undefined;
  isSigningIn: boolean;
} {
  const isSigningIn = useStore(running, (machines) => machines.has(machineId ?? ''));
  const signIn = async () => {
    if (!machineId || running.getState().has(machineId)) return;
    running.setState((machines) => new Set(machines).add(machineId), true);
    await runAction(() => connect(machineId, openMobileOAuthWebView), {
      onDone: onConnected,
      onFailure: showSignInFailure,
    });
    running.setState((machines) => new Set([...machines].filter((id) => id !== machineId)), true);
  };
  return { signIn: machineId && !modelsLocked() ? signIn : undefined, isSigningIn };
}

/** The user may also cancel on the vendor's page, which the plugin then reports in its own words. */
export function showSignInFailure(error: unknown, words: string): void {
  const isCancelled = error instanceof SignInCancelled || /cancelled/i.test(errorText(error));
  if (!isCancelled) Modal.alert(t('common.error'), words);
}
