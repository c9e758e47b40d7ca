/** A surface in its current state. */
import { useMemo } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ErrorBoundary } from '@/components/ui/ErrorBoundary';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import type { InlineUiActions } from '../inlineUiActions';
import { linkOpener } from '../linkOpener';
import { pieceStyles } from '../pieces/pieceStyles';
import { noteSent } from '../pieces/unsentWords';
import { tintOf, toneColor } from '../toneColors';
import { A2uiFallback } from './A2uiFallback';
import { A2uiNode } from './A2uiNode';
import { type A2uiRenderContext, useA2uiComponent } from './a2uiRenderContext';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import { createActionDispatcher } from './actionDispatcher';
import { renderCardContent } from './BasicLayout';
import { callSessionMcpTool, callSessionPluginRpc } from './sessionMachineCalls';
import type { RpcStatus } from './surfaceRule';
import { templateLimit } from './surfaceSize';
import { holdsPrivateData } from './typedData';
import { useSurface } from './useSurface';

/** The width that is assumed until the block is measured. */
const USUAL_WIDTH = 560;
const MIN_WIDTH = 240;

/** These texts are the same in every language. */
const STANDARD = 'A2UI v1.0';
const CALL_FAILED = 'RPC 失败 · ';
const LACKS_ROOT = '缺少 root 组件';

type A2uiSurfaceViewProps = {
  surfaceId: string;
  store: A2uiSurfaceStore;
  actions: InlineUiActions;
  outerWidth: number;
  /** The agent's source text, shown when the surface can't be rendered. */
  source: string;
  /** True while the root component may still arrive. */
  incomplete: boolean;
};

export function A2uiSurfaceView({
  surfaceId,
  store,
  actions,
  outerWidth,
  source,
  incomplete,
}: A2uiSurfaceViewProps) {
  const surface = useSurface(store, surfaceId);
  const width = Math.max(MIN_WIDTH, (outerWidth || USUAL_WIDTH) - 2 * ui.space[4]);
  const maxItems = (surface && templateLimit(surface)) ?? 0;
  // Another conversation may have a surface of the same id.
  const place = [actions.sessionId, surfaceId].join(' ');
  // The dispatcher keeps track of its running calls.
  const { dispatcher, careful } = useMemo(() => {
    const onOpenUrl = linkOpener({
      open: actions.onOpenUrl,
      written: () => [source, ...(store.getSurface(surfaceId)?.components.values() ?? [])],
      isPrivate: () => holdsPrivateData(store, surfaceId),
    });
    const careful = { ...actions, onOpenUrl };
    return { careful, dispatcher: dispatcherFor(store, place, careful) };
  }, [store, surfaceId, place, source, actions]);
  // Every component renders again when this changes.
  const rctx = useMemo<A2uiRenderContext>(
    () => ({
      surfaceId,
      store,
      dispatcher,
      actions: careful,
      width,
      scopePath: '',
      place,
      visitedIds: [],
      maxItems,
      axis: 'column',
      Node: A2uiNode,
    }),
    [surfaceId, store, dispatcher, careful, width, place, maxItems],
  );

  if (!surface) return null;
  if (!surface.components.has('root')) {
    const error = `Surface "${surfaceId}" ${LACKS_ROOT}`;
    return <A2uiFallback source={source} error={error} streaming={incomplete} />;
  }
  if (maxItems === 0) return <A2uiFallback source={source} error="too many components" />;
  return (
    <ErrorBoundary content={surface} fallback={<A2uiFallback source={source} />}>
      <View style={styles.surface}>
        <View style={styles.bar}>
          <Chip icon="layers-outline" text={STANDARD} />
          {surface.lastRpcMeta && <CallStatus status={surface.lastRpcMeta} />}
        </View>
        <View style={pieceStyles.panel} testID="a2ui-surface">
          <Root rctx={rctx} />
        </View>
      </View>
    </ErrorBoundary>
  );
}

function dispatcherFor(store: A2uiSurfaceStore, place: string, actions: InlineUiActions) {
  const afterSending = <Answer,>(answer: Answer): Answer => {
    noteSent(place);
    return answer;
  };
  return createActionDispatcher({
    store,
    onOpenUrl: actions.onOpenUrl,
    onSendUserMessage: (text) => afterSending(actions.onSend?.(text)),
    callMcpTool: async (...call) => afterSending(await callSessionMcpTool(actions, ...call)),
    callPluginRpc: async (...call) => afterSending(await callSessionPluginRpc(actions, ...call)),
  });
}

/** When the root is a card, the panel itself is that card. */
function Root({ rctx }: { rctx: A2uiRenderContext }) {
  const root = useA2uiComponent('root', rctx);
  if (root?.comp.component !== 'Card') return <A2uiNode componentId="root" rctx={rctx} />;
  return renderCardContent(root.comp, { ...rctx, visitedIds: ['root'] }, root.itemKeys);
}

/** The duration or the error of the latest call to the machine. Such a call uses none of the agent's tokens. */
function CallStatus({ status: { latencyMs, error } }: { status: RpcStatus }) {
  if (error !== undefined)
    return <Chip icon="alert-circle-outline" text={CALL_FAILED + error} tone="danger" />;
  return <Chip icon="flash-outline" text={`0 LLM Tokens · ${latencyMs}ms RPC`} tone="success" />;
}

function Chip({ icon, text, tone }: { icon: IconName; text: string; tone?: string }) {
  const { colors } = useUnistyles().theme;
  const color = toneColor(tone, colors.textSecondary);
  return (
    <View style={[styles.chip, !!tone && { backgroundColor: tintOf(color, 0x22) }]}>
      <Icon name={icon} size={12} color={color} />
      <Text numberOfLines={1} style={[pieceStyles.caption, { color: inkOf(color, colors) }]}>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  surface: { alignSelf: 'stretch', minWidth: 0, gap: ui.space[1] },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: ui.space[2] },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    flexShrink: 1,
    minWidth: 0,
    gap: ui.space[1],
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.radius.pill,
  },
});
