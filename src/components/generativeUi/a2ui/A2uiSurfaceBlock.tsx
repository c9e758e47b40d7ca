/** A surface that an agent has written into the conversation, or a notice that an earlier one has changed. */
import { memo, useLayoutEffect, useMemo } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useCardLongPress } from '@/components/chat/selection/useBubbleSelection';
import type { InlineUiActions } from '@/components/markdown/markdownModel';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useKeyedInstance } from '@/loading/useKeyedInstance';
import { ui } from '@/theme/sizeTokens';
import { pieceStyles } from '../pieces/pieceStyles';
import { useOwnWidth } from '../useOwnWidth';
import { A2uiFallback } from './A2uiFallback';
import { A2uiSurfaceView } from './A2uiSurfaceView';
import { type A2uiMessage, parseA2uiMessages } from './a2uiMessages';
import { getSessionA2uiStore } from './a2uiSurfaceStore';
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
  const { sessionId, messageId } = actions;
  // The block keeps its store, even when the session gets a new one.
  const store = useKeyedInstance(sessionId, () => getSessionA2uiStore(sessionId));
  // Memoised because an effect depends on the messages.
  const { ok, messages, errors } = useMemo(
    () => parseA2uiMessages(source, { streaming: incomplete }),
    [source, incomplete],
  );
  // A layout effect, so that the first paint already shows the surface.
  useLayoutEffect(
    () => joinConversation(store, sessionId, { messageId, text: source, isFinal: !incomplete, messages }),
    [store, sessionId, messageId, source, incomplete, messages],
  );

  if (!ok) return <A2uiFallback source={source} error={errors[0]} streaming={incomplete} />;
  const surfaceId = createdSurfaceId(messages);
  if (surfaceId === undefined) return <ChangedSurfaces ids={[...new Set(messages.map(surfaceIdOf))]} />;
  return (
    <A2uiSurfaceView
      key={surfaceId}
      surfaceId={surfaceId}
      store={store}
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

function ChangedSurfaces({ ids }: { ids: readonly string[] }) {
  const { textSecondary } = useUnistyles().theme.colors;
  if (ids.length === 0) return null;
  return (
    <View style={styles.pill}>
      <Icon name="sync-outline" size={14} color={textSecondary} />
      <Text style={pieceStyles.caption}>{CHANGED + ids.join(', ')}</Text>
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
