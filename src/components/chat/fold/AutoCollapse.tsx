/** Clips content that is too tall, with a toggle that shows all of it. */

import {
  type ReactNode,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hitArea, touchGap } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { AUTO_COLLAPSE_DEFAULT_THRESHOLD_PX } from '@/sync/transcript/transcriptLimits';
import { t } from '@/text';
import { flatten, formatColor, parseColor } from '@/theme/colorMath';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import {
  getFoldChoice,
  getMeasuredHeight,
  rememberFoldChoice,
  rememberMeasuredHeight,
  subscribeFoldChoices,
} from './foldMemory';
import { initialFoldState, observeLayout, toggleFold } from './foldRules';

const FADE_HEIGHT = 42;
const TOGGLE_SLOP = 8;
/**
 * The drawn height of the toggle, one label line plus the padding above and below. It has to agree
 * with `styles.toggle`, whose bottom margin is worked out from it.
 */
const TOGGLE_HEIGHT = ui.type.label.lineHeight + 2 * ui.space[1];

type FoldOptions = {
  threshold?: number;
  /** Starts clipped, before anything is measured. */
  initiallyCollapsed?: boolean;
  /** Without a key, nothing is remembered. */
  persistKey?: string;
};

type AutoCollapseProps = FoldOptions & {
  children: ReactNode;
  collapsedHeight?: number;
  /** The colour behind the content, which may be translucent. */
  fadeColor?: string;
};

/**
 * Only the outer view is clipped. The inner one keeps its natural height, so measuring it gives
 * the full height even while the content is folded. `threshold` decides whether to fold and
 * `collapsedHeight` how much stays visible: with 360 and 200, content of 361 is cut to 200, while
 * content of 360 is shown whole.
 */
export function AutoCollapse({
  children,
  threshold = AUTO_COLLAPSE_DEFAULT_THRESHOLD_PX,
  collapsedHeight,
  initiallyCollapsed = false,
  persistKey,
  fadeColor,
}: AutoCollapseProps) {
  const { collapsed, tooTall, noteHeight, toggle } = useFold({ threshold, initiallyCollapsed, persistKey });
  const content = useRef<View>(null);

  // The layout event comes after the first paint, in which a tall text would show at its full height.
  const measure = useEffectEvent(() => {
    if (content.current) noteHeight(content.current.getBoundingClientRect().height);
  });
  // Runs once, after mounting and before the paint. Later growth is reported by `onLayout`.
  useLayoutEffect(() => measure(), []);

  return (
    <View>
      <View style={collapsed && { maxHeight: collapsedHeight ?? threshold, overflow: 'hidden' }}>
        <View ref={content} onLayout={({ nativeEvent }) => noteHeight(nativeEvent.layout.height)}>
          {children}
        </View>
        {collapsed && <Fade color={fadeColor} />}
      </View>
      {tooTall && <FoldToggle collapsed={collapsed} onPress={toggle} />}
    </View>
  );
}

/**
 * Joins the props with what is remembered under the key. The rules in `foldRules` compute each
 * state; this hook stores it and restarts it when its inputs change.
 */
function useFold({
  threshold,
  initiallyCollapsed,
  persistKey,
}: FoldOptions & Required<Omit<FoldOptions, 'persistKey'>>) {
  const readChoice = () => getFoldChoice(persistKey);
  // Also renders again when another component with the same key folds or unfolds.
  const rememberedChoice = useSyncExternalStore(subscribeFoldChoices, readChoice, readChoice);
  const inputs = { threshold, initiallyCollapsed, rememberedChoice };
  // `inputs` is a new object in each render, so it is compared by content, as a string. An
  // undefined choice is left out of the JSON and so differs from false. The measured height is not
  // part of it: a new height has to go through `observeLayout` and must not restart the state.
  const begunWith = JSON.stringify([persistKey, inputs]);
  const begin = () => ({
    begunWith,
    state: initialFoldState({ ...inputs, measuredHeight: getMeasuredHeight(persistKey) }),
  });
  const [fold, setFold] = useState(begin);
  // Setting state while rendering makes React render again at once, before the children, so a
  // component that is given another key does not show the old key's state. The new state carries
  // the new `begunWith`, which ends the repetition.
  if (fold.begunWith !== begunWith) setFold(begin());

  return {
    ...fold.state,
    // The height is remembered even if the state stays. `observeLayout` returns the same object
    // when nothing changes, so repeated layout events cause no rendering.
    noteHeight: (height: number) => {
      rememberMeasuredHeight(persistKey, height);
      const state = observeLayout(fold.state, threshold, height);
      if (state !== fold.state) setFold({ begunWith, state });
    },
    // Remembering the choice changes `begunWith`, so the state begins anew from that choice and
    // comes out the same: the chosen `collapsed`, with the toggle still shown. Without a key
    // nothing is remembered, and `setFold` alone carries the change.
    toggle: () => {
      const state = toggleFold(fold.state);
      setFold({ begunWith, state });
      rememberFoldChoice(persistKey, state.collapsed);
    },
  };
}

function Fade({ color }: { color?: string }) {
  const { chat } = useUnistyles().theme.colors;
  // If either colour cannot be parsed, the strip takes the panel colour as it is.
  const [tint, backdrop] = [parseColor(color ?? chat.panel), parseColor(chat.backdrop)];
  // A translucent colour would not hide the text, so the strip has the colour that it makes with the backdrop.
  const backgroundColor = tint && backdrop ? formatColor(flatten(tint, backdrop)) : chat.panel;
  return <View style={[styles.fade, { backgroundColor }]} />;
}

/**
 * The label names what a press will do, while `aria-expanded` tells the present state.
 */
function FoldToggle({ collapsed, onPress }: { collapsed: boolean; onPress: () => void }) {
  const { theme } = useUnistyles();
  const label = t(collapsed ? 'i18nOther.expand' : 'i18nOther.collapse');
  return (
    <PlainPressable
      accessibilityLabel={label}
      aria-expanded={!collapsed}
      hitSlop={TOGGLE_SLOP}
      onPress={onPress}
      feedback="fill"
      style={styles.toggle}
    >
      <Text style={styles.label}>{label}</Text>
      <Icon name={collapsed ? 'chevron-down' : 'chevron-up'} size={14} color={theme.colors.textSecondary} />
    </PlainPressable>
  );
}

/**
 * The fade lies over the last visible lines, so it lets touches through to them.
 */
const styles = StyleSheet.create((theme) => ({
  fade: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    left: 0,
    height: FADE_HEIGHT,
    opacity: 0.88,
    pointerEvents: 'none',
  },
  toggle: {
    ...hitArea(TOGGLE_SLOP),
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    marginTop: ui.space[1],
    // On touch screens, the buttons under the bubble reach into it.
    marginBottom: ui.space[1] + touchGap(TOGGLE_HEIGHT, 0) / 2,
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surface,
  },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
}));
