/** The components of the basic catalogue that arrange others. */
import type { ComponentType } from 'react';
import { ScrollView, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { ui } from '@/theme/sizeTokens';
import { isJsonObject } from '@/utils/json';
import { itemText } from '../inline/uiValues';
import { handedState } from '../pieces/handedState';
import { pieceStyles } from '../pieces/pieceStyles';
import { TabStrip } from '../pieces/TabStrip';
import {
  type A2uiRenderContext,
  type A2uiViewProps,
  placeOf,
  readText,
  useA2uiComponent,
} from './a2uiRenderContext';
import { renderChildList } from './childList';

const DIALOG_MAX_WIDTH = 520;
const DIALOG_BACKDROP = 'rgba(0,0,0,0.45)';

/** This text is the same in every language. */
const SHOW_DETAILS = '查看详情';
const DETAILS = '详情';

const JUSTIFY: ReadonlyMap<unknown, ViewStyle['justifyContent']> = new Map<
  unknown,
  ViewStyle['justifyContent']
>([
  ['center', 'center'],
  ['end', 'flex-end'],
  ['spaceBetween', 'space-between'],
  ['between', 'space-between'],
  ['spaceAround', 'space-around'],
  ['spaceEvenly', 'space-evenly'],
]);

const ALIGN: ReadonlyMap<unknown, ViewStyle['alignItems']> = new Map<unknown, ViewStyle['alignItems']>([
  ['start', 'flex-start'],
  ['center', 'center'],
  ['end', 'flex-end'],
  ['stretch', 'stretch'],
]);

function A2uiRow({ comp, values, itemKeys, rctx }: A2uiViewProps) {
  const style = {
    justifyContent: JUSTIFY.get(values.justify) ?? 'flex-start',
    alignItems: ALIGN.get(values.align) ?? 'center',
  } as const;
  return (
    <View style={[styles.row, style]}>
      {renderChildList(comp.children, { ...rctx, axis: 'row' }, itemKeys)}
    </View>
  );
}

function A2uiColumn({ comp, values, itemKeys, rctx }: A2uiViewProps) {
  return (
    <View style={[styles.column, { alignItems: ALIGN.get(values.align) ?? 'stretch' }]}>
      {renderChildList(comp.children, { ...rctx, axis: 'column' }, itemKeys)}
    </View>
  );
}

function A2uiList(props: A2uiViewProps) {
  const { comp, values, itemKeys, rctx } = props;
  if (values.direction !== 'horizontal') return <A2uiColumn {...props} />;
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.strip}>
      {renderChildList(comp.children, { ...rctx, axis: 'strip' }, itemKeys)}
    </ScrollView>
  );
}

function A2uiCard({ comp, itemKeys, rctx }: A2uiViewProps) {
  return <View style={pieceStyles.inset}>{renderCardContent(comp, rctx, itemKeys)}</View>;
}

/** Renders the card's single child, or else its list of children. */
export function renderCardContent(
  { child, children }: A2uiViewProps['comp'],
  rctx: A2uiRenderContext,
  itemKeys: readonly string[],
) {
  const inside = { ...rctx, axis: 'column' } as const;
  return renderChildList(typeof child === 'string' ? [child] : children, inside, itemKeys);
}

const useChosenTab = handedState(0);

export function A2uiTabs(props: A2uiViewProps) {
  const { values, rctx } = props;
  const [chosen, setChosen] = useChosenTab(placeOf(props));
  const tabs = Array.isArray(values.tabs) ? values.tabs.filter(isJsonObject) : [];
  const selected = Math.min(chosen, tabs.length - 1);
  return (
    <View style={styles.column}>
      <TabStrip labels={tabs.map(({ title }) => itemText(title))} selected={selected} onSelect={setChosen} />
      <View style={styles.column}>
        {renderChildList([tabs[selected]?.child], { ...rctx, axis: 'column' })}
      </View>
    </View>
  );
}

const useDialogOpen = handedState(false);

export function A2uiModal(props: A2uiViewProps) {
  const { comp, rctx } = props;
  const [open, setOpen] = useDialogOpen(placeOf(props));
  const title = readText(props, 'title');
  const show = () => setOpen(true);
  const close = () => setOpen(false);
  return (
    <>
      {typeof comp.trigger === 'string' ? (
        <ModalTrigger componentId={comp.trigger} rctx={rctx} onPress={show} />
      ) : (
        <Button label={title || SHOW_DETAILS} variant="secondary" onPress={show} style={styles.opener} />
      )}
      <AppModal
        visible={open}
        onClose={close}
        variant="center"
        width={DIALOG_MAX_WIDTH}
        backdropColor={DIALOG_BACKDROP}
        // The surface keeps what is typed.
        hasWords={false}
        avoidKeyboard
      >
        <AppModalHeader title={title || DETAILS} onClose={close} />
        <AppModalBody contentContainerStyle={styles.dialog}>
          {renderChildList([comp.content], {
            ...rctx,
            axis: 'column',
            ink: undefined,
            onTrigger: undefined,
            onSent: close,
          })}
        </AppModalBody>
      </AppModal>
    </>
  );
}

type ModalTriggerProps = { componentId: string; rctx: A2uiRenderContext; onPress: () => void };

/** A button handles its presses itself, so it needs the handler that opens the dialog. */
function ModalTrigger({ componentId, rctx, onPress }: ModalTriggerProps) {
  const { Node } = rctx;
  const isButton = useA2uiComponent(componentId, rctx)?.comp.component === 'Button';
  if (isButton) return <Node componentId={componentId} rctx={{ ...rctx, onTrigger: onPress }} />;
  return (
    <PlainPressable onPress={onPress} style={styles.opener}>
      <Node componentId={componentId} rctx={rctx} />
    </PlainPressable>
  );
}

function A2uiDivider({ values }: A2uiViewProps) {
  return <View style={values.axis === 'vertical' ? styles.verticalLine : styles.line} />;
}

export const basicLayoutComponents: readonly (readonly [string, ComponentType<A2uiViewProps>])[] = [
  ['Row', A2uiRow],
  ['Column', A2uiColumn],
  ['List', A2uiList],
  ['Card', A2uiCard],
  ['Tabs', A2uiTabs],
  ['Modal', A2uiModal],
  ['Divider', A2uiDivider],
];

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3], minWidth: 0 },
  column: { gap: ui.space[3], minWidth: 0 },
  strip: { gap: ui.space[3] },
  opener: { alignSelf: 'flex-start' },
  dialog: { gap: ui.space[3], padding: ui.space[6] },
  line: {
    alignSelf: 'stretch',
    height: StyleSheet.hairlineWidth,
    backgroundColor: theme.colors.overlay.glassBorder,
  },
  verticalLine: {
    alignSelf: 'stretch',
    width: StyleSheet.hairlineWidth,
    minHeight: 18,
    backgroundColor: theme.colors.overlay.glassBorder,
  },
}));
