import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal/modalManager';
import { signInWithSubscriptionOAuth } from '@/sync/hostPlugins/subscriptionOAuth';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { openMobileOAuthWebView } from './SubscriptionOAuthWebViewModal';

type OpenPage = typeof openMobileOAuthWebView;

/**
 * The machines for which a sign-in is running. It can't be a component's state: the vendor's page takes the place of the
 * dialog that started the sign-in, which is then mounted anew before the sign-in has ended.
 */
const running = createStore<ReadonlySet<string>>(() => new Set());

const connectChatGPT = (machineId: string, openPage: OpenPage): Promise<unknown> =>
  signInWithSubscriptionOAuth(machineId, 'codex', 'codex', { openPage });

/**
 * Connects the user's subscription to a machine, one at a time. A failure is told, unless the user has cancelled.
 * @param connect ChatGPT's unless given
 */
export function useSubscriptionSignIn(
  machineId: string | null | undefined,
  {
    connect = connectChatGPT,
    onConnected,
  }: {
    connect?: typeof connectChatGPT;
    /** Whatever shows the new models. The sign-in counts as running until it has settled. */
    onConnected?: () => unknown;
  } = {},
): { signIn: () => Promise<void>; isSigningIn: boolean } {
  const isSigningIn = useStore(running, (machines) => machines.has(machineId ?? ''));
  const signIn = async () => {
    if (!machineId || running.getState().has(machineId)) return;
    running.setState((machines) => new Set(machines).add(machineId), true);
    await runAction(() => connect(machineId, openMobileOAuthWebView), {
      onDone: onConnected,
      onFailure: (error, words) => {
        if (!/cancelled/i.test(errorText(error))) Modal.alert(t('common.error'), words);
      },
    });
    running.setState((machines) => new Set([...machines].filter((id) => id !== machineId)), true);
  };
  return { signIn, isSigningIn };
}
