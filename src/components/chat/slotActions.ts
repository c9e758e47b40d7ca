/** The actions that plugins and the user's own slots offer under the reply that ends a turn. */
import type { SlotItemContext } from '@/components/plugins/slots/SlotItemTarget';
import type { HostPluginMessageAction } from '@/sync/hostPlugins/declared';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import type { RpcParams } from '@/sync/socket/localHost';
import type { TurnPluginAction } from './message/turnActions';

type Reply = { id: string; text: string };

/** Calls a plugin's method on the session's machine. */
type RunRpc = (pluginId: string, method: string, params: RpcParams) => Promise<void>;

export function buildSlotTurnActions(
  items: readonly SlotItem[],
  { id, text }: Reply,
  sessionId: string,
  openItem: (item: SlotItem, context: SlotItemContext) => void,
  runRpc: RunRpc,
): TurnPluginAction[] {
  return items.map((item) => {
    const { title, icon, target } = item.entry;
    const run = async () => {
      if (item.source === 'plugin' && target.kind === 'rpc') {
        await runRpc(item.pluginId, target.rpc, { ...replyParams({ id, text }, sessionId), source: 'slot' });
      } else {
        openItem(item, { message: { id, text }, sessionId });
      }
    };
    return { id: item.key, title, icon, run };
  });
}

/** An entry of the user's own slots, which are kept apart from the slot items. */
export type UserSlotEntry = { slug: string; entry: Pick<SlotItem['entry'], 'id' | 'title' | 'icon'> };

export type OpenUserEntry = (opened: { slug: string; entryId: string; context?: SlotItemContext }) => void;

export function buildUserTurnActions(
  entries: readonly UserSlotEntry[],
  { id, text }: Reply,
  sessionId: string,
  openEntry: OpenUserEntry,
): TurnPluginAction[] {
  return entries.map(({ slug, entry }) => ({
    id: userEntryKey(slug, entry.id),
    title: entry.title,
    icon: entry.icon,
    run: async () => openEntry({ slug, entryId: entry.id, context: { message: { id, text }, sessionId } }),
  }));
}

export function userEntryKey(slug: string, entryId: string): string {
  return `user:${slug}:${entryId}`;
}

export function buildHostPluginTurnActions(
  actions: readonly HostPluginMessageAction[],
  reply: Reply,
  { sessionId, workdir }: { sessionId: string; workdir: string | undefined },
  runRpc: RunRpc,
): TurnPluginAction[] {
  const place = workdir ? { project_dir: workdir, scope: 'private' } : { scope: 'auto' };
  return actions.map(({ pluginId, id, rpc, title, icon, successIcon }) => ({
    id: `${pluginId}:${id}`,
    title,
    icon,
    successIcon,
    run: () => runRpc(pluginId, rpc, { ...replyParams(reply, sessionId), ...place, source: 'chat' }),
  }));
}

function replyParams({ id, text }: Reply, sessionId: string): RpcParams {
  return { content: text, session_id: sessionId, message_id: id };
}
