/** What the rows of a chat list offer: a fork, a resend, and the actions of plugins. */
import { useEffect, useMemo, useRef, useState } from 'react';
import type { OpenSlotItem } from '@/components/plugins/slots/SlotItemTarget';
import { useHostPluginMessageActions } from '@/hooks/useHostPluginDeclarations';
import { useSlotItems } from '@/hooks/useSlotItems';
import { Modal } from '@/modal';
import { runPluginRpc } from '@/sync/hostPlugins/pluginRpc';
import { useContinuationTail } from '@/sync/personas/continuation';
import type { RpcParams } from '@/sync/socket/localHost';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { lazyModule } from '@/utils/lazyModule';
import type { TurnPluginAction } from '../message/turnActions';
import { buildHostPluginTurnActions, buildSlotTurnActions } from '../slotActions';
import { createReplyFork } from './forkFromReply';
import type { createResend } from './resendMessage';

type Resend = ReturnType<typeof createResend>;

const resending = lazyModule('sending a message again', () => import('./resendMessage'));

export type RowActions = {
  fork(reply: AgentTextMessage): void;
  /** Null for a session without a machine, and for one that goes on in another: nobody could reply there. */
  resend: Resend | null;
  pluginActions(reply: AgentTextMessage): TurnPluginAction[] | undefined;
};

/** The session must not change while the caller is mounted. */
export function useChatListActions(sessionId: string, machineId: string | null, workdir: string | undefined) {
  const [pendingForkId, setPendingForkId] = useState<string | null>(null);
  const [pendingResendId, setPendingResendId] = useState<string | null>(null);
  const [openSlotItem, setOpenSlotItem] = useState<OpenSlotItem | null>(null);
  const [fork] = useState(() => createReplyFork(sessionId, setPendingForkId));
  const [resend] = useState(() => resendOnDemand(sessionId, setPendingResendId));
  const hasEnded = useContinuationTail(sessionId) !== undefined;
  const hostActions = useHostPluginMessageActions(machineId, workdir);
  const slotItems = useSlotItems('message-toolbar', machineId, workdir);

  const offersOn = useMemo(() => {
    const runRpc = async (pluginId: string, method: string, params: RpcParams) => {
      if (!machineId) throw new Error('no machine');
      await runPluginRpc(machineId, pluginId, method, params);
    };
    return (reply: AgentTextMessage) => [
      ...buildHostPluginTurnActions(hostActions, reply, { sessionId, workdir }, runRpc),
      ...buildSlotTurnActions(
        slotItems,
        reply,
        sessionId,
        (item, context) => setOpenSlotItem({ item, context }),
        runRpc,
      ),
    ];
  }, [sessionId, machineId, workdir, hostActions, slotItems]);
  // A row keeps the actions from its first render while they look the same. They must run the latest ones, since a
  // plugin may have been upgraded, or the conversation have moved to another machine.
  const latestOffers = useRef(offersOn);
  useEffect(() => {
    latestOffers.current = offersOn;
  }, [offersOn]);

  // Memoised by hand, since every row renders when this changes.
  const actions = useMemo((): RowActions => {
    const pluginActions = (reply: AgentTextMessage) => {
      const offered = offersOn(reply).map((action) => {
        const latest = () => latestOffers.current(reply).find(({ id }) => id === action.id);
        return { ...action, run: () => (latest() ?? action).run() };
      });
      return offered.length > 0 ? offered : undefined;
    };
    return { fork, resend: machineId && !hasEnded ? resend : null, pluginActions };
  }, [machineId, hasEnded, fork, resend, offersOn]);

  return {
    actions,
    pendingForkId,
    pendingResendId,
    openSlotItem,
    closeSlotItem: () => setOpenSlotItem(null),
  };
}

function resendOnDemand(...args: Parameters<typeof createResend>): Resend {
  // One for all presses, since only one resend may run at a time.
  let resend: Resend | null = null;
  return async (message, words) => {
    try {
      const { createResend } = await resending.load();
      resend ??= createResend(...args);
    } catch (error) {
      Modal.alert(t('i18nMerge.resendFailed'), failureText(error));
      return 'failed';
    }
    return resend(message, words);
  };
}
