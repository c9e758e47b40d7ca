/**
 * Opens an entry that a host plugin or the user has added to the interface: it calls the plugin, or shows a page or
 * website.
 */
import { useEffect, useEffectEvent } from 'react';
import { onDemand } from '@/components/ui/onDemand';
import { useUserSlotsVisible } from '@/hooks/useUserSlots';
import { Modal } from '@/modal/modalManager';
import { canShowBeside } from '@/sync/browserPane/paneToggle';
import { runPluginRpc } from '@/sync/hostPlugins/pluginRpc';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import { failureText } from '@/utils/errorText';

/** The place where an item was opened. Items of the navigation have no conversation. */
export type SlotItemContext = { sessionId?: string; message?: { id: string; text: string } };

export type OpenSlotItem = { item: SlotItem; context?: SlotItemContext };

type SlotItemTargetProps = { open: OpenSlotItem | null; machineId: string | null; onClose: () => void };

// Every conversation renders this component, and few people open anything with it.
const PluginPageHost = onDemand(async () => (await import('../page/PluginPageHost')).PluginPageHost);
const CefPanePluginHost = onDemand(async () => (await import('../page/CefPanePluginHost')).CefPanePluginHost);
const UrlModal = onDemand(async () => (await import('./UrlModal')).UrlModal);
const UserSlotModal = onDemand(async () => (await import('./UserSlotModal')).UserSlotModal);

export function SlotItemTarget({ open, machineId, onClose }: SlotItemTargetProps) {
  const visible = useUserSlotsVisible();
  const close = useEffectEvent(onClose);
  const isOpen = open !== null;
  useEffect(() => {
    if (isOpen && !visible) close();
  }, [isOpen, visible]);
  useRpcItem(visible ? open : null, machineId, onClose);

  if (!open || !visible) return null;
  const { item, context = {} } = open;
  if (item.source === 'user') {
    const { slug, entry } = item;
    return <UserSlotModal slug={slug} entryId={entry.id} context={context} onClose={onClose} />;
  }
  const { pluginId, entry, page } = item;
  switch (entry.target.kind) {
    case 'rpc':
      return null;
    case 'url':
      return <UrlModal title={entry.title} url={entry.target.url} onClose={onClose} />;
    case 'page': {
      if (!page || !machineId) return null;
      const { sessionId, message } = context;
      // A page in the pane can't be given a message.
      if (page.desktop?.container === 'cef-pane' && sessionId && !message && canShowBeside(sessionId)) {
        return (
          <CefPanePluginHost
            visible
            request={open}
            onClose={onClose}
            machineId={machineId}
            pluginId={pluginId}
            page={page.id}
            ownerSessionId={sessionId}
          />
        );
      }
      return (
        <PluginPageHost
          visible
          onClose={onClose}
          machineId={machineId}
          pluginId={pluginId}
          page={page.id}
          title={entry.title}
          allowedMethods={page.rpc}
          ownerSessionId={sessionId}
          contextParams={message && { message_id: message.id, content: message.text }}
        />
      );
    }
  }
}

/** Calls the plugin once for each opened item, even if the conversation moves to another machine meanwhile. */
function useRpcItem(open: OpenSlotItem | null, machineId: string | null, onClose: () => void): void {
  const call = useEffectEvent(async ({ item, context = {} }: OpenSlotItem) => {
    if (item.source !== 'plugin' || item.entry.target.kind !== 'rpc' || !machineId) return;
    const { sessionId, message } = context;
    await runPluginRpc(machineId, item.pluginId, item.entry.target.rpc, {
      ...(sessionId && { session_id: sessionId }),
      ...(message && { message_id: message.id }),
      content: message?.text ?? '',
      source: 'slot',
    });
  });
  const close = useEffectEvent(onClose);
  const callsPlugin = !!machineId && open?.item.entry.target.kind === 'rpc';
  useEffect(() => {
    if (!open || !callsPlugin) return;
    let isShown = true;
    call(open)
      .catch((error) => Modal.alert('', failureText(error)))
      .finally(() => {
        // Another item may have been opened meanwhile.
        if (isShown) close();
      });
    return () => {
      isShown = false;
    };
  }, [open, callsPlugin]);
}
