/** A surface that an agent has written into the conversation, or a notice that an earlier one has changed. */
import { memo, useLayoutEffect, useMemo, useSyncExternalStore } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { useVanishing } from '@/components/ui/bubble/vanishing';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useKeyedInstance } from '@/loading/useKeyedInstance';
import { ui } from '@/theme/sizeTokens';
import type { InlineUiActions } from '../inlineUiActions';
import { pieceStyles } from '../pieces/pieceStyles';
import { useOwnWidth } from '../useOwnWidth';
import { A2uiFallback } from './A2uiFallback';
import { A2uiSurfaceView } from './A2uiSurfaceView';
import { type A2uiMessage, parseA2uiMessages } from './a2uiMessages';
import { type A2uiSurfaceStore, getSessionA2uiStore, ownA2uiStore } from './a2uiSurfaceStore';
import { joinConversation } from './fencePlace';
import { surfaceIdOf } from './surfaceRule';

/** Precedes the ids of the changed surfaces. This text is the same in every language. */
const CHANGED = '已增量同步界面状态 · ';

type A2uiSurfaceBlockProps = { source: string; incomplete: boolean; actions: InlineUiActions };

export const A2uiSurfaceBlock = memo(function A2uiSurfaceBlock(props: A2uiSurfaceBlockProps) {
  const { width, view } = useOwnWidth();
  const openMenu = useCardLongPress();
  return (
    // Otherwise a long press would select the reply's text below the surface.
    <Pressable {...view} accessible={false} tabIndex={-1} onLongPress={openMenu} style={styles.block}>
      <Fence {...props} width={width} />
    </Pressable>
  );
});

function Fence({ source, incomplete, actions, width }: A2uiSurfaceBlockProps & { width: number }) {
  const { sessionId, messageId, server } = actions;
  const author = actions.author === 'tool' ? server : actions.author;
  // The block keeps its store, even when the session gets a new one.
  const store = useKeyedInstance(sessionId, () => getSessionA2uiStore(sessionId));
  const own = ownA2uiStore(store, author);
  // Memoised because an effect depends on the messages.
  const { ok, messages, errors } = useMemo(
    () => parseA2uiMessages(source, { streaming: incomplete }),
    [source, incomplete],
  );
  // A layout effect, so that the first paint already shows the surface.
  useLayoutEffect(() => {
    const fence = { author, messageId, text: source, isFinal: !incomplete, messages };
    const leaves = Array.from(new Set([store, own]), (each) => joinConversation(each, sessionId, fence));
    return () => {
      for (const leave of leaves) leave();
    };
  }, [store, own, sessionId, author, messageId, source, incomplete, messages]);
  const surfaceId = createdSurfaceId(messages);
  const shownIds = surfaceId === undefined ? [] : [surfaceId];
  const isTaken = useOnChange(store, shownIds, () => shownIds.some((id) => !store.mayChange(id, author)));
  useVanishing(useOnChange(store, shownIds, () => shownIds.some(store.isDeleted)));

  if (!ok) return <A2uiFallback source={source} error={errors[0]} streaming={incomplete} />;
  if (surfaceId === undefined) {
    const ids = [...new Set(messages.map(surfaceIdOf))];
    return <ChangedSurfaces ids={ids} store={store} author={author} />;
  }
  return (
    <A2uiSurfaceView
      key={`${isTaken} ${surfaceId}`}
      surfaceId={surfaceId}
      store={isTaken ? own : store}
      actions={actions}
      outerWidth={width}
      source={source}
      incomplete={incomplete}
    />
  );
}

function createdSurfaceId(messages: readonly A2uiMessage[]): string | undefined {
  const [created] = messages.flatMap((message) => ('createSurface' in message ? message.createSurface : []));
  return created?.surfaceId;
}

/** What `read` returns, again after each change of these surfaces. */
function useOnChange<Value extends string | boolean>(
  store: A2uiSurfaceStore,
  ids: readonly string[],
  read: () => Value,
): Value {
  const subscribe = (listener: () => void) => {
    const stops = ids.map((id) => store.subscribe(id, listener));
    return () => {
      for (const stop of stops) stop();
    };
  };
  return useSyncExternalStore(subscribe, read);
}

type ChangedSurfacesProps = { ids: readonly string[]; store: A2uiSurfaceStore; author: string | undefined };

/** Leaves out the surfaces that the author may not change. */
function ChangedSurfaces({ ids, store, author }: ChangedSurfacesProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  const changed = useOnChange(store, ids, () => ids.filter((id) => store.mayChange(id, author)).join(', '));
  if (!changed) return null;
  return (
    <View style={styles.pill}>
      <Icon name="sync-outline" size={14} color={textSecondary} />
      <Text style={pieceStyles.caption}>{CHANGED + changed}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  // Only the controls of the surface can be pressed.
  block: { cursor: 'auto' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: ui.space[2],
    maxWidth: '100%',
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.chat.panel,
  },
}));
