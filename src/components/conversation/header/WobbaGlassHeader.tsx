/**
 * The header of a persona's conversation. It floats over the transcript, which scrolls beneath it. The page
 * places the first rows below the safe area plus `wobbaGlassHeaderContentHeight`, without measuring the
 * header.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { TopFade, useChatFadeColor } from '@/components/chat/scroll/TopFade';
import { GlassSurface } from '@/components/ui/GlassSurface';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { isFramelessTopBar } from '@/components/ui/window/hostWindow';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import {
  DESKTOP_TOP_FADE_SOLID,
  GLASS_ACTIONS_BOTTOM,
  GLASS_CONTROL_SIZE,
  GLASS_DRAG_HEIGHT,
  GLASS_NAME_PILL_HEIGHT,
  GLASS_PADDING,
  GLASS_STATUS_LINE_GAP,
  GLASS_STATUS_LINE_HEIGHT,
  GLASS_STATUS_PILL_GAP,
  GLASS_STATUS_PILL_HEIGHT,
  glassAvatarSize,
  namePillOffset,
  wobbaGlassHeaderContentHeight,
} from '@/components/wobba/glassMetrics';
import { WobbaFace } from '@/components/wobba/WobbaFace';
import { dragRegionProps } from '@/platform/desktopWindow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { WobbaMemoryBadge } from './WobbaGlassRight';

/** The fade ends this far below the header's content. */
const FADE_REACH = 24;
/**
 * Counts towards the height of the controls' row and is subtracted again from the spacer, so both
 * have to use this constant.
 */
const CONTROLS_TOP = 4;

/**
 * The header collects these properties with a rest pattern and hands them on to Persona untouched.
 * A property added here therefore reaches Persona without a change in between, unless the header
 * has one of the same name.
 */
type PersonaProps = {
  name: string;
  /** Short name of the persona's folder. */
  workdirLabel?: string | null;
  color?: string | null;
  /** Without it, the face can't be pressed. */
  onProfilePress?: () => void;
  /** Whether something waits for the user. */
  alert?: boolean;
  memoryBadge?: WobbaMemoryBadge;
};

export type WobbaGlassHeaderProps = PersonaProps & {
  leading?: ReactNode;
  /** Whether `leading` has a glass background of its own. */
  leadingIsGlass?: boolean;
  right?: ReactNode;
  /**
   * If set, `right` is placed in a plain row because its actions bring their own glass. Otherwise
   * they share one glass capsule.
   */
  rightIsGlass?: boolean;
  /** Whether `right` is currently empty, which hides its background too. */
  rightIsEmpty?: boolean;
  /**
   * Its place has a fixed height in both layouts, so the face and the names don't move when the
   * line comes or goes. In the wide layout it also gets an opaque background.
   */
  statusLine?: ReactNode;
  /** The layout for phones. */
  compact?: boolean;
  /**
   * Defaults to the usual size for the layout. Any difference from that size is added to the
   * height of the header, so a face that is 10 larger makes it 10 higher.
   */
  avatarSize?: number;
  /** Width at the right edge that is kept free for panels beside the conversation. */
  contentRight?: number;
};

/**
 * The row of controls and the spacer give the header its height, while the drag regions and the
 * column with the face are positioned absolutely and add none. The containers use 'box-none', so
 * that presses between the controls reach the transcript beneath.
 */
export function WobbaGlassHeader({
  leading,
  leadingIsGlass = false,
  right,
  rightIsGlass = false,
  rightIsEmpty = false,
  statusLine,
  compact = false,
  avatarSize = glassAvatarSize(compact),
  contentRight = 0,
  ...persona
}: WobbaGlassHeaderProps) {
  const { top } = useSafeAreaInsets();
  // The room for the window's own controls isn't added to the normal padding: the larger of the
  // two is used on each side.
  const { paddingLeft, paddingRight } = useWindowControlInsets();
  const fadeColor = useChatFadeColor();
  // On phones this is 128. The spacer below leaves out the header's two paddings, the control size
  // and CONTROLS_TOP, because the header's padding and the row of controls supply them. With a
  // face of the usual size, the total is the safe area plus 128. This holds as long as no control
  // is higher than GLASS_CONTROL_SIZE.
  const contentHeight = wobbaGlassHeaderContentHeight(compact);
  // Together with the row of controls above it, the spacer makes the header as high as the area that it
  // covers.
  const spacerHeight =
    contentHeight +
    (avatarSize - glassAvatarSize(compact)) -
    2 * GLASS_PADDING -
    GLASS_CONTROL_SIZE -
    CONTROLS_TOP;
  // In a frameless window, the regions for dragging it come before the controls and the face,
  // which therefore lie above them and stay pressable. The region over the conversation ends at
  // `contentRight`, and a second one with a height of its own covers the panels beside it. The
  // fade and the column with the face stop at the same edge, so the face is centred over the
  // conversation and not over the whole window. On phones the fade is solid for the full content
  // height, in the wide layout only down to DESKTOP_TOP_FADE_SOLID.
  return (
    <View
      pointerEvents="box-none"
      testID="glass-header"
      style={[
        styles.header,
        {
          paddingTop: top + GLASS_PADDING,
          paddingLeft: Math.max(ui.space[3], paddingLeft),
          paddingRight: Math.max(ui.space[3], paddingRight),
        },
      ]}
    >
      <TopFade
        height={top + contentHeight + FADE_REACH}
        solidHeight={top + (compact ? contentHeight : DESKTOP_TOP_FADE_SOLID)}
        solid={fadeColor}
        right={contentRight}
      />
      {isFramelessTopBar() && (
        <>
          <View
            {...dragRegionProps()}
            style={[styles.drag, { left: 0, right: contentRight, height: top + GLASS_DRAG_HEIGHT }]}
          />
          {contentRight > 0 && (
            <View
              {...dragRegionProps()}
              style={[styles.drag, { right: 0, width: contentRight, height: top + GLASS_ACTIONS_BOTTOM }]}
            />
          )}
        </>
      )}
      <View pointerEvents="box-none" style={styles.controls}>
        <View pointerEvents="box-none" style={styles.control}>
          {leading &&
            (leadingIsGlass ? leading : <GlassSurface style={styles.circle}>{leading}</GlassSurface>)}
        </View>
        <View pointerEvents="box-none" style={[styles.control, styles.right]}>
          {right &&
            (rightIsGlass ? (
              <View style={styles.actions}>{right}</View>
            ) : (
              <GlassSurface style={[styles.actions, styles.capsule, rightIsEmpty && styles.empty]}>
                {right}
              </GlassSurface>
            ))}
        </View>
      </View>
      <View
        pointerEvents="box-none"
        style={[styles.centre, { top: top + GLASS_PADDING, right: contentRight }]}
      >
        <Persona {...persona} compact={compact} size={avatarSize} />
        <View pointerEvents="box-none" style={compact ? styles.statusPill : styles.statusLine}>
          {compact ? (
            statusLine
          ) : (
            <View pointerEvents="box-none" style={styles.opaque}>
              {statusLine}
            </View>
          )}
        </View>
      </View>
      <View style={[styles.spacer, { height: spacerHeight }]} />
    </View>
  );
}

/** The persona's face, with its name and folder below. */
function Persona({
  name,
  workdirLabel,
  color,
  onProfilePress,
  alert = false,
  memoryBadge = 'none',
  compact,
  size,
}: PersonaProps & { compact: boolean; size: number }) {
  // The alert is told in two ways: by the dot at the top of the face and by a different
  // accessibility label, since a dot says nothing to a screen reader. The dot for the memory has
  // no such label.
  const { theme } = useUnistyles();
  // A negative offset pulls the names up over the face, and the memory's dot rises by the same
  // amount: an offset of -8 would give a bottom of 2 + 8 = 10, while 0 or more leaves it at 2. The
  // name may be 220 wide on its own but 170 beside a folder, so that both pills find room in the
  // row; longer texts are cut to one line.
  return (
    <PlainPressable
      accessibilityLabel={t(alert ? 'i18nWobba.profilePending' : 'i18nWobba.profileLabel', { name })}
      onPress={onProfilePress}
      style={styles.persona}
      testID="glass-header-profile"
    >
      <View style={[styles.face, theme.dark ? styles.darkShadow : styles.lightShadow]}>
        <WobbaFace name={name} color={color} size={size} />
        {alert && <View style={[styles.badge, styles.alert]} />}
        {memoryBadge !== 'none' && (
          <View
            style={[
              styles.badge,
              styles.memory,
              memoryBadge === 'failed' && styles.failed,
              // Placed above the name if that overlaps the face.
              { bottom: 2 - Math.min(0, namePillOffset(compact)) },
            ]}
          />
        )}
      </View>
      <View style={[styles.names, { marginTop: namePillOffset(compact), maxWidth: compact ? 300 : 380 }]}>
        <GlassSurface style={[styles.pill, { maxWidth: workdirLabel ? 170 : 220 }]}>
          <Text numberOfLines={1} role="heading" style={styles.name} testID="chat-header-title">
            {name}
          </Text>
        </GlassSurface>
        {!!workdirLabel && (
          <GlassSurface style={[styles.pill, { maxWidth: compact ? 140 : 200 }]}>
            <Icon name="folder-outline" size={12} color={theme.colors.textSecondary} />
            <Text numberOfLines={1} style={styles.workdir}>
              {workdirLabel}
            </Text>
          </GlassSurface>
        )}
      </View>
    </PlainPressable>
  );
}

/**
 * Where styles are combined, the later one wins: `badge` holds what both dots share, `memory` adds
 * a size and a colour, and `failed` replaces just the colour. `empty` makes the capsule
 * transparent instead of removing it, so the actions inside stay mounted. The minimum height of
 * `control` keeps the row in place even without a control in it, which the height of the spacer
 * relies on.
 */
const styles = StyleSheet.create((theme) => ({
  header: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    zIndex: 10,
    paddingBottom: GLASS_PADDING,
  },
  drag: { position: 'absolute', top: 0 },
  controls: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    justifyContent: 'space-between',
    // Lies above the column of the face, which spans the whole width.
    zIndex: 1,
  },
  control: {
    minWidth: GLASS_CONTROL_SIZE,
    minHeight: GLASS_CONTROL_SIZE + CONTROLS_TOP,
    paddingTop: CONTROLS_TOP,
  },
  right: { alignItems: 'flex-end' },
  circle: {
    width: GLASS_CONTROL_SIZE,
    height: GLASS_CONTROL_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: GLASS_CONTROL_SIZE / 2,
  },
  actions: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  capsule: {
    height: GLASS_CONTROL_SIZE,
    paddingHorizontal: ui.space[1],
    borderRadius: GLASS_CONTROL_SIZE / 2,
  },
  empty: { opacity: 0 },
  centre: { position: 'absolute', left: 0, alignItems: 'center' },
  persona: { alignItems: 'center', borderRadius: ui.radius.card },
  face: { borderRadius: ui.radius.pill },
  lightShadow: { boxShadow: '0 2px 8px rgba(0,0,0,0.15)' },
  darkShadow: { boxShadow: '0 2px 8px rgba(0,0,0,0.4)' },
  badge: {
    position: 'absolute',
    right: 2,
    borderWidth: 2,
    borderRadius: ui.radius.pill,
    borderColor: theme.colors.surface,
    pointerEvents: 'none',
  },
  alert: { top: 2, width: 14, height: 14, backgroundColor: theme.colors.warningCritical },
  memory: { width: 12, height: 12, backgroundColor: theme.colors.radio.active },
  failed: { backgroundColor: theme.colors.warningCritical },
  names: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  pill: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    height: GLASS_NAME_PILL_HEIGHT,
    paddingHorizontal: 10,
    borderRadius: GLASS_NAME_PILL_HEIGHT / 2,
  },
  name: { ...ui.type.label, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  workdir: { fontSize: 11, lineHeight: 14, flexShrink: 1, color: theme.colors.textSecondary },
  statusPill: {
    height: GLASS_STATUS_PILL_HEIGHT,
    marginTop: GLASS_STATUS_PILL_GAP,
    alignItems: 'center',
    justifyContent: 'center',
  },
  statusLine: {
    height: GLASS_STATUS_LINE_HEIGHT,
    paddingTop: GLASS_STATUS_LINE_GAP,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // The fade above is so thin here that the transcript would show through the words.
  opaque: {
    maxWidth: '100%',
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.chat.backdrop,
  },
  spacer: { pointerEvents: 'none' },
}));
