/** The tabs of a conversation's browser pane. The window can be dragged by the free space beside them. */
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hoverFill } from '@/components/ui/hoverFill';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { isFramelessTopBar } from '@/components/ui/window/hostWindow';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import { useHeaderHeight } from '@/hooks/useDeviceClass';
import { dragRegionProps } from '@/platform/desktopWindow';
import { switchCefBrowserPaneTab } from '@/sync/browserPane/paneNavigation';
import { CEF_BROWSER_NEW_TAB_URL, isNorvoNewTabUrl } from '@/sync/browserPane/panePages';
import type { SessionPaneState } from '@/sync/browserPane/paneStore';
import { closeCefBrowserPaneTab, newTabInCefBrowserPane } from '@/sync/browserPane/paneTabActions';
import { confirmedActiveTabId, type PaneTabRow, paneTabsForRender } from '@/sync/browserPane/paneTabs';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import {
  NEW_TAB_BUTTON_WIDTH,
  paneTabAffordances,
  paneTabWidth,
  STRIP_PADDING,
  TAB_GAP,
} from './chromeModel';
import { paneWork } from './paneWork';
import { TabFavicon } from './TabFavicon';

/** The free space above and below the tabs. */
const TAB_MARGIN = 16;
/**
 * The least height of a tab in a low header. A header of 52 gives tabs of 52 - 16 = 36, while one
 * of 40 would give 24 and is raised to 28.
 */
const TAB_MIN_HEIGHT = 28;

/**
 * All tabs get the same width, worked out here from the width of the pane and the number of tabs.
 * The scroll position of the active tab is calculated from that width too, so the tabs must really
 * be drawn with it.
 */
export function PaneTabStrip({
  sessionId,
  pane,
  width,
  onNewTab,
  onClose,
}: {
  sessionId: string;
  pane: SessionPaneState;
  width: number;
  /**
   * Called right after a new tab is requested, without waiting for it. The chrome uses it to focus
   * the address field.
   */
  onNewTab: () => void;
  /** Closes the whole pane. Undefined when another control does that. */
  onClose?: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const height = useHeaderHeight();
  // The pane counts as lying at the right edge of the window only, so just the right inset is kept
  // free for the window's controls.
  const { paddingRight: rightInset } = useWindowControlInsets({ atWindowLeft: false, atWindowRight: true });
  const tabs = paneTabsForRender(pane);
  // Has no fallback, unlike the tab that the chrome uses for its toolbar. While the active tab
  // isn't confirmed, no tab is marked as active.
  const activeTabId = confirmedActiveTabId(pane);
  // The second argument is the room that tabs can't have: the window controls and, if there is a
  // close button, its width with its margin.
  const tabWidth = paneTabWidth(width, rightInset + (onClose ? NEW_TAB_BUTTON_WIDTH : 0), tabs.length);
  // An index in the list as it is drawn, since the scroll position is derived from it. It is -1
  // when no tab is active, and the effect below then leaves the scrolling alone.
  const activeIndex = tabs.findIndex(({ tabId }) => tabId === activeTabId);
  const list = useRef<View>(null);

  // Without `scrollIntoView`, which would also scroll the window to a pane that is still sliding in.
  useEffect(() => {
    // On the web the ref holds a DOM element, which the type `View` doesn't tell. The `instanceof`
    // check narrows it, and skips the scrolling if it is anything else.
    const element: unknown = list.current;
    if (!(element instanceof HTMLElement) || activeIndex < 0) return;
    // Each earlier tab takes its width and one gap. With a width of 120 and a gap of 4, for
    // example, the tab at index 3 starts at 372.
    const left = activeIndex * (tabWidth + TAB_GAP);
    // Moves only as far as needed to show the whole tab. For a tab from 372 to 492 in a list 300
    // wide, the position must lie between 192 and 372: 0 becomes 192, 500 becomes 372, and 250
    // stays. If the list is narrower than one tab, the tab's left edge wins.
    element.scrollLeft = Math.min(left, Math.max(element.scrollLeft, left + tabWidth - element.clientWidth));
  }, [activeIndex, tabWidth]);

  // The new tab is requested for this conversation by its id, and the focus moves to the address
  // at once, so typing needn't wait for the page.
  const openNewTab = () => {
    // Opening the pane again would move the focus to its page.
    paneWork(newTabInCefBrowserPane(CEF_BROWSER_NEW_TAB_URL, sessionId, { paneAlreadyOpen: true }));
    onNewTab();
  };

  // `rest` takes the free space, which pushes the close button to the right edge. It moves the
  // window only where the top bar is frameless. `onWheel` is spread in because the type of `View`
  // doesn't know it.
  return (
    <View
      style={[styles.strip, { height, paddingRight: rightInset + STRIP_PADDING }]}
      testID="cef-pane-tabstrip"
    >
      <View ref={list} role="tablist" style={styles.tabs} {...{ onWheel: scrollSideways }}>
        {tabs.map((tab) => (
          <PaneTab
            key={tab.tabId}
            sessionId={sessionId}
            tab={tab}
            isActive={tab.tabId === activeTabId}
            width={tabWidth}
            height={Math.max(TAB_MIN_HEIGHT, height - TAB_MARGIN)}
          />
        ))}
      </View>
      <PlainPressable
        accessibilityLabel={t('browser.newTab')}
        onPress={openNewTab}
        style={styles.button}
        testID="cef-pane-new-tab"
      >
        <Icon name="add" size={18} color={colors.textSecondary} />
      </PlainPressable>
      <View style={styles.rest} {...(isFramelessTopBar() && dragRegionProps())} />
      {onClose && (
        <PlainPressable
          accessibilityLabel={t('modals.close')}
          onPress={onClose}
          style={styles.button}
          testID="cef-pane-close"
        >
          <Icon name="dock-right" size={18} color={colors.textSecondary} />
        </PlainPressable>
      )}
    </View>
  );
}

/** Scrolls the tabs sideways with a vertical mouse wheel. */
function scrollSideways({ currentTarget, deltaY }: { currentTarget: HTMLElement; deltaY: number }): void {
  // Turning the wheel down gives a positive `deltaY` and moves to the right. The browser itself
  // stops at both ends.
  currentTarget.scrollLeft += deltaY;
}

/**
 * The close button is a sibling of the tab's pressable and lies on top of it. Inside it, a press
 * to close could also count as a press to switch to the tab.
 */
function PaneTab({
  sessionId,
  tab,
  isActive,
  width,
  height,
}: {
  sessionId: string;
  tab: PaneTabRow;
  isActive: boolean;
  width: number;
  height: number;
}) {
  const { colors } = useUnistyles().theme;
  const { tabId, url, driver } = tab;
  // What fits is decided from the width and the state of the tab. The styles below follow these
  // flags, so that the padding always matches what is drawn.
  const { showTitle, showClose, showDriverBadge } = paneTabAffordances({
    driver,
    active: isActive,
    tabWidth: width,
  });
  // Uses `||` so that an empty title counts as none. The address comes next, and a new-tab page
  // without a title gets the general label instead of its internal address. It also names the tab
  // for screen readers when only the icon fits.
  const title = tab.title || (isNorvoNewTabUrl(url) ? '' : url) || t('browser.newTab');
  const color = isActive ? colors.text : colors.textSecondary;
  // The frame has a fixed width and doesn't shrink, so too many tabs make the list scroll instead
  // of squeezing them.
  return (
    <View style={[{ width, height }, styles.frame]}>
      <PlainPressable
        role="tab"
        aria-selected={isActive}
        accessibilityLabel={title}
        onPress={() => paneWork(switchCefBrowserPaneTab(tabId, sessionId))}
        style={[
          styles.tab,
          !showTitle && styles.narrowTab,
          showClose && (showTitle ? styles.besideClose : styles.besideCloseNarrow),
          isActive ? styles.activeTab : styles.otherTab,
        ]}
        testID={`cef-pane-tab-${tabId}`}
      >
        <TabFavicon url={url} color={color} />
        {showTitle && (
          <Text numberOfLines={1} style={[styles.title, isActive && semiBoldText(), { color }]}>
            {title}
          </Text>
        )}
        {showDriverBadge && (
          <View style={styles.badge} testID={`cef-pane-tab-driver-${driver}-${tabId}`}>
            <Icon name="hardware-chip-outline" size={12} color={colors.textSecondary} />
          </View>
        )}
      </PlainPressable>
      {showClose && (
        <PlainPressable
          accessibilityLabel={t('browser.closeTab', { title })}
          onPress={() => paneWork(closeCefBrowserPaneTab(tabId, sessionId))}
          style={[styles.close, !showTitle && styles.narrowClose]}
          testID={`cef-pane-tab-close-${tabId}`}
        >
          <Icon name="close" size={12} color={colors.textSecondary} />
        </PlainPressable>
      )}
    </View>
  );
}

/**
 * Also sets the padding that keeps a tab's content clear of the button: 20 + 6 + 2 = 28 beside a
 * title, which leaves 2 between them, and just 20 in a narrow tab, where the button sits 1 from
 * the edge.
 */
const CLOSE_SIZE = 20;
const CLOSE_MARGIN = 6;

/**
 * `tabs` may shrink but doesn't grow, so the new-tab button follows directly after the last tab
 * until the room runs out. `button` gives up `TAB_GAP` of its width for its left margin, so both
 * together take exactly `NEW_TAB_BUTTON_WIDTH`, the amount reserved for the close button above.
 */
const styles = StyleSheet.create((theme) => ({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: STRIP_PADDING,
    overflow: 'hidden',
    backgroundColor: theme.colors.surfaceHighest,
  },
  tabs: {
    flexShrink: 1,
    alignSelf: 'stretch',
    alignItems: 'center',
    flexDirection: 'row',
    gap: TAB_GAP,
    _web: { overflowX: 'auto', scrollbarWidth: 'none' },
  },
  frame: { flexShrink: 0, justifyContent: 'center' },
  tab: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    borderRadius: ui.radius.control,
  },
  narrowTab: { justifyContent: 'center', paddingHorizontal: ui.space[1], gap: 2 },
  besideClose: { paddingRight: CLOSE_SIZE + CLOSE_MARGIN + 2 },
  besideCloseNarrow: { paddingRight: CLOSE_SIZE },
  activeTab: { backgroundColor: theme.colors.surface },
  otherTab: hoverFill(theme.colors.surfaceRipple),
  title: { ...ui.type.caption, flex: 1, minWidth: 0 },
  badge: { pointerEvents: 'none' },
  close: {
    ...hoverFill(theme.colors.surfaceRipple),
    position: 'absolute',
    right: CLOSE_MARGIN,
    width: CLOSE_SIZE,
    height: CLOSE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  narrowClose: { right: 1 },
  button: {
    ...hoverFill(theme.colors.surfaceRipple),
    width: NEW_TAB_BUTTON_WIDTH - TAB_GAP,
    flexShrink: 0,
    height: 30,
    marginLeft: TAB_GAP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
  },
  rest: { flex: 1, alignSelf: 'stretch' },
}));
