/** The bar above a conversation. Each control shows when its handler or content is given. */

import { router } from 'expo-router';
import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { UserHeaderActions } from '@/components/plugins/slots/UserHeaderActions';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { IconButton } from '@/components/ui/IconButton';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { headerColumnStyle } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { isFramelessTopBar } from '@/components/ui/window/hostWindow';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import { useHeaderHeight } from '@/hooks/useDeviceClass';
import { dragRegionProps } from '@/platform/desktopWindow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { useHasChatBackdrop } from './ChatBackdrop';

/**
 * Marks what is switched on: continuous browsing, and the side pane.
 */
const ACTIVE_COLOR = '#34C759';
/**
 * Marks what wants a look: waiting notifications, and the dot of a failed memory.
 */
const ATTENTION_COLOR = '#FF9500';
/**
 * Widens the touch area of the back and home buttons by 15 points on each side, without moving
 * anything in the row.
 */
const BUTTON_SLOP = 15;

/**
 * A button is there when its handler is. The values beside the handlers, such as a count or a
 * badge, change how a button looks but can't make it appear.
 */
type HeaderActionsProps = {
  onContinuousBrowsingToggle?: () => void;
  continuousBrowsing?: boolean;
  onNotificationsPress?: () => void;
  /**
   * Just whether it is above 0 matters: 1 and 50 both give the filled orange bell, and the number
   * isn't shown.
   */
  notificationCount?: number;
  onMemoryPress?: () => void;
  /** "none" shows no dot, "failed" a warning one. */
  memoryBadge?: string;
  /** The conversation in which plugins and the user add buttons. */
  slots?: { sessionId: string; machineId: string | null; workdir?: string };
  onMigrationPress?: () => void;
  onWorkspacePress?: () => void;
  /**
   * Placed as it is between the workspace and side pane buttons, so it brings its own size, colour
   * and press handling.
   */
  sourcesContent?: ReactNode;
  /** Opens and closes the conversation's side pane. */
  onBrowserPress?: () => void;
  /**
   * Colours the button and nothing more. The caller keeps the state and has to update it after
   * onBrowserPress.
   */
  browserPaneActive?: boolean;
  onMorePress?: () => void;
};

/**
 * The avatar needs both avatarId and onAvatarPress, even when avatarContent supplies the picture.
 * For the picture, avatarContent comes first, then avatarIconName, then the avatar drawn from the
 * id.
 */
type HeaderAvatarProps = {
  avatarId?: string;
  avatarIconName?: IconName;
  avatarContent?: ReactNode;
  onAvatarPress?: () => void;
  /**
   * Counts as true when left out. False fades the icon tile to 0.45 or makes the drawn avatar
   * monochrome, but leaves avatarContent alone, which has to show the state itself.
   */
  isConnected?: boolean;
};

type ChatHeaderViewProps = HeaderActionsProps &
  HeaderAvatarProps & {
    /**
     * Also spoken as part of the button's label when onTitlePress is given. Without a title, the
     * heading is still rendered, with empty text.
     */
    title?: string;
    /**
     * An empty string adds no line. It is turned into a boolean before the check, because React
     * Native doesn't accept a bare string inside a View.
     */
    subtitle?: string;
    /**
     * Comes below the subtitle and doesn't replace it, so with both there are three lines.
     */
    subtitleContent?: ReactNode;
    /** Replaces the back button. */
    leadingContent?: ReactNode;
    /**
     * Sits between the action buttons and the avatar.
     */
    rightContent?: ReactNode;
    /**
     * The back button is the exception among the controls: without this handler it stays and goes
     * back in the router's history. With leadingContent, neither is used.
     */
    onBackPress?: () => void;
    onHomePress?: () => void;
    /**
     * Makes the title alone pressable. The subtitle and subtitleContent stay outside the pressable
     * area.
     */
    onTitlePress?: () => void;
  };

/**
 * Lays out one row: back or leading content, home, the titles, the actions, rightContent and the
 * avatar. The titles take the remaining width, so each added button shortens the text.
 * HeaderActions and HeaderAvatar get all the props and pick out their own.
 */
export function ChatHeaderView(props: ChatHeaderViewProps) {
  const { title = '', subtitle, leadingContent, onBackPress, onHomePress, onTitlePress } = props;
  // Added as padding around the row and not to the row's height, so the controls keep their full
  // height below the status bar. It is last in the style list and therefore wins over a paddingTop
  // from the window controls.
  const { top } = useSafeAreaInsets();
  const height = useHeaderHeight();
  const controls = useWindowControlInsets();
  // With a backdrop, the bar leaves out its own background so that the picture continues behind
  // it.
  const hasBackdrop = useHasChatBackdrop();
  // Made once, since it appears either inside the pressable or on its own.
  const titleText = (
    <Text numberOfLines={1} role="heading" style={styles.title} testID="chat-header-title">
      {title}
    </Text>
  );
  return (
    <View style={[styles.bar, !hasBackdrop && styles.opaque, controls, { paddingTop: top }]}>
      <View style={[headerColumnStyle(), styles.row, { height }]}>
        {leadingContent ? (
          <View style={styles.leading}>{leadingContent}</View>
        ) : (
          <HeaderButton
            icon="arrow-back"
            size={24}
            label={t('i18nSession.back')}
            hitSlop={BUTTON_SLOP}
            onPress={onBackPress ?? (() => router.back())}
            style={styles.leading}
            testID="chat-header-back"
          />
        )}
        {onHomePress && (
          <HeaderButton
            icon="home-outline"
            label={t('i18nFinal.home')}
            hitSlop={BUTTON_SLOP}
            onPress={onHomePress}
            style={styles.home}
          />
        )}
        <View style={styles.titles} {...(isFramelessTopBar() && dragRegionProps())}>
          {onTitlePress ? (
            <PlainPressable
              accessibilityLabel={t('i18nMerge.profile', { name: title })}
              hitSlop={6}
              onPress={onTitlePress}
              style={styles.titleButton}
            >
              {titleText}
            </PlainPressable>
          ) : (
            titleText
          )}
          {!!subtitle && (
            <Text numberOfLines={1} style={styles.subtitle}>
              {subtitle}
            </Text>
          )}
          {props.subtitleContent}
        </View>
        <HeaderActions {...props} />
        {props.rightContent}
        <HeaderAvatar {...props} />
      </View>
    </View>
  );
}

/**
 * The order here is the order on screen. A missing button leaves no gap, since HeaderButton then
 * returns null.
 */
function HeaderActions(props: HeaderActionsProps) {
  const { tint } = useUnistyles().theme.colors.header;
  // Any badge other than "none" gives a dot, also a value unknown here; "failed" alone turns it
  // orange. The dot is a child of the memory button and disappears with it.
  const { continuousBrowsing, notificationCount = 0, memoryBadge = 'none', browserPaneActive } = props;
  return (
    <>
      <HeaderButton
        icon={continuousBrowsing ? 'infinite' : 'infinite-outline'}
        size={22}
        color={continuousBrowsing ? ACTIVE_COLOR : undefined}
        label={t('i18nFinal.continuousBrowsing')}
        onPress={props.onContinuousBrowsingToggle}
      />
      <HeaderButton
        icon={notificationCount > 0 ? 'notifications' : 'notifications-outline'}
        color={notificationCount > 0 ? ATTENTION_COLOR : undefined}
        label={t('i18nFinal.notifications')}
        onPress={props.onNotificationsPress}
      />
      <HeaderButton icon="reader-outline" label={t('i18nMerge.memory')} onPress={props.onMemoryPress}>
        {memoryBadge !== 'none' && (
          <View style={[styles.dot, memoryBadge === 'failed' && styles.failedDot]} />
        )}
      </HeaderButton>
      {props.slots && <UserHeaderActions tint={tint} {...props.slots} />}
      <HeaderButton
        icon="swap-horizontal-outline"
        label={t('i18nFinal.migration')}
        onPress={props.onMigrationPress}
      />
      <HeaderButton
        icon="folder-open-outline"
        label={t('i18nFinal.workspace')}
        onPress={props.onWorkspacePress}
      />
      {props.sourcesContent}
      <HeaderButton
        icon="dock-right"
        size={21}
        color={browserPaneActive ? ACTIVE_COLOR : undefined}
        label={t('i18nSession.sidebar')}
        onPress={props.onBrowserPress}
      />
      <HeaderButton
        icon="ellipsis-horizontal"
        size={22}
        label={t('i18nFinal.moreActions')}
        onPress={props.onMorePress}
      />
    </>
  );
}

/** Renders nothing without a handler. */
function HeaderButton({
  onPress,
  color,
  style = styles.action,
  ...rest
}: Omit<ComponentProps<typeof IconButton>, 'onPress'> & { onPress?: () => void }) {
  // Read before the early return, because React needs the same hooks in each render, also when a
  // handler comes or goes.
  const { tint } = useUnistyles().theme.colors.header;
  if (!onPress) return null;
  // A given style replaces the default one and isn't merged with it, so the back and home buttons
  // don't get the 36 point width of the actions. An undefined colour falls back to the header's
  // tint, which lets callers pass a colour for the active state alone.
  return <IconButton {...rest} color={color ?? tint} onPress={onPress} style={style} />;
}

function HeaderAvatar({
  avatarId,
  avatarIconName,
  avatarContent,
  onAvatarPress,
  isConnected = true,
}: HeaderAvatarProps) {
  const { tint } = useUnistyles().theme.colors.header;
  // Without a handler there is no avatar at all, rather than one that can't be pressed.
  if (!avatarId || !onAvatarPress) return null;
  return (
    <PlainPressable
      accessibilityLabel={t('i18nFinal.accountDetails')}
      onPress={onAvatarPress}
      style={styles.avatar}
    >
      {avatarContent ??
        (avatarIconName ? (
          <View style={[styles.avatarTile, !isConnected && styles.disconnected]}>
            <Icon name={avatarIconName} size={18} color={tint} />
          </View>
        ) : (
          <Avatar id={avatarId} size={ui.control.compact} monochrome={!isConnected} flavor="norvo" />
        ))}
    </PlainPressable>
  );
}

/**
 * The components above read these styles when they render, after the module has loaded, so the
 * declaration can stand below them. The avatar's negative right margin takes back part of the
 * row's padding.
 */
const styles = StyleSheet.create((theme) => ({
  bar: { zIndex: 100 },
  opaque: { backgroundColor: theme.colors.header.background },
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: ui.space[4] },
  leading: { marginRight: ui.space[2] },
  home: { marginRight: ui.space[1] },
  // On an iPhone, three lines are higher than the bar. They then reach up towards the clock, and not down into the messages.
  titles: {
    flex: 1,
    alignSelf: 'flex-end',
    minHeight: '100%',
    justifyContent: 'center',
    alignItems: 'flex-start',
  },
  titleButton: { maxWidth: '100%' },
  // The line heights are smaller than elsewhere, so that a third line, about running threads, fits into the bar.
  title: {
    ...ui.type.body,
    ...semiBoldText(),
    lineHeight: 20,
    marginBottom: 1,
    color: theme.colors.header.tint,
  },
  subtitle: { ...ui.type.caption, lineHeight: 15, opacity: 0.7, color: theme.colors.header.tint },
  action: { width: 36, height: ui.control.input },
  dot: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 8,
    height: 8,
    borderRadius: ui.radius.pill,
    pointerEvents: 'none',
    backgroundColor: theme.colors.radio.active,
  },
  failedDot: { backgroundColor: ATTENTION_COLOR },
  avatar: {
    width: ui.control.input,
    height: ui.control.input,
    marginRight: -ui.space[2],
    alignItems: 'center',
    justifyContent: 'center',
  },
  avatarTile: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  disconnected: { opacity: 0.45 },
}));
