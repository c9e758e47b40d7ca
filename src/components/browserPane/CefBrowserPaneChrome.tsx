/** The controls above the native browser pane of a conversation: its tabs, and the address of the active one. */
import { memo, useEffect, useRef } from 'react';
import { type TextInput, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { CEF_BROWSER_TOOLBAR_HEIGHT } from '@/sync/browserPane/paneMetrics';
import { isNorvoNewTabUrl } from '@/sync/browserPane/panePages';
import { defaultSessionPaneState, useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import {
  dismissEndedCefBrowserPaneTabs,
  goBackCefBrowserPane,
  goForwardCefBrowserPane,
  presentCefBrowserPaneTabFullscreen,
  reloadCefBrowserPane,
  retryFailedCefBrowserPaneTab,
} from '@/sync/browserPane/paneTabActions';
import { confirmedActiveTab, confirmedTabs, isThreadTab } from '@/sync/browserPane/paneTabs';
import { toggleCefBrowserPane } from '@/sync/browserPane/paneToggle';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { ChromeIconButton } from './ChromeIconButton';
import {
  type EndedBanner,
  paneEndedBanner,
  paneEndedLabel,
  paneFullscreenViewAvailable,
} from './chromeModel';
import { PaneAddressField } from './PaneAddressField';
import { PaneTabStrip } from './PaneTabStrip';
import { paneWork } from './paneWork';

/**
 * One shared object for conversations without an entry in the store. Calling
 * `defaultSessionPaneState()` during render would hand the tab strip a new `pane` each time.
 */
const NO_PANE = defaultSessionPaneState();

/**
 * The tab strip is shown in every state, while the banner and the toolbar come and go with the
 * pane's state. One ref to the address input joins the parts: F6 and the strip's new-tab button
 * both move the focus through it.
 */
export const CefBrowserPaneChrome = memo(function CefBrowserPaneChrome({
  sessionId,
  width,
  coversChat,
}: {
  sessionId: string;
  width: number;
  /** True in a narrow window, where the pane covers the button that opened it. */
  coversChat: boolean;
}) {
  const pane = useCefBrowserPaneStore(({ bySessionId }) => bySessionId.get(sessionId)) ?? NO_PANE;
  // Tabs that aren't confirmed yet are left out here. The strip gets the whole `pane` and makes
  // its own choice of tabs to draw.
  const confirmed = confirmedTabs(pane.tabs);
  // Falls back to the first confirmed tab when the active one isn't confirmed, and is undefined
  // when there is none. The toolbar is then still shown, with an empty address.
  const tab = confirmedActiveTab(pane) ?? confirmed[0];
  const banner = paneEndedBanner({ ...pane, confirmedTabCount: confirmed.length });
  // Null while a thread tab hides the toolbar, and with it the field. That is why both users of
  // the ref call `focus` with `?.` and then do nothing.
  const addressInput = useRef<TextInput>(null);
  // The page receives all other keys, so F6 is the only way out of it without a mouse.
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'F6') return;
      event.preventDefault();
      addressInput.current?.focus();
    };
    // Registered once for the life of the chrome. The handler reads the ref only when the key is
    // pressed, so it also finds a field that was mounted later.
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);

  // The address field has the conversation's id as its key, so text typed in one conversation is
  // dropped rather than shown in the next. For the new-tab page the field gets an empty address,
  // which lets its placeholder appear.
  return (
    <View style={styles.chrome}>
      <PaneTabStrip
        sessionId={sessionId}
        pane={pane}
        width={width}
        onNewTab={() => addressInput.current?.focus()}
        onClose={coversChat ? () => paneWork(toggleCefBrowserPane(false, undefined, sessionId)) : undefined}
      />
      {banner && <EndedBannerRow sessionId={sessionId} banner={banner} />}
      {!(tab && isThreadTab(tab)) && (
        <View style={styles.toolbar} testID="cef-pane-toolbar">
          <ChromeIconButton
            icon="chevron-back"
            label={t('common.back')}
            onPress={() => paneWork(goBackCefBrowserPane())}
            testID="cef-pane-back"
          />
          <ChromeIconButton
            icon="chevron-forward"
            label={t('browser.forward')}
            onPress={() => paneWork(goForwardCefBrowserPane())}
            testID="cef-pane-forward"
          />
          <ChromeIconButton
            icon="reload"
            label={t('browser.reload')}
            onPress={() => paneWork(reloadCefBrowserPane())}
            testID="cef-pane-reload"
          />
          {paneFullscreenViewAvailable(tab, pane.presentation) && (
            <ChromeIconButton
              icon="expand-outline"
              label={t('browser.fullscreenView')}
              hasTooltip
              onPress={() => paneWork(presentCefBrowserPaneTabFullscreen(sessionId, tab.tabId))}
              testID="cef-pane-fullscreen-view"
            />
          )}
          <PaneAddressField
            key={sessionId}
            ref={addressInput}
            sessionId={sessionId}
            address={tab && !isNorvoNewTabUrl(tab.url) ? tab.url : ''}
          />
        </View>
      )}
    </View>
  );
});

/**
 * The row is a button that reopens the tab if the banner has a `url`, and otherwise a plain alert.
 * Dismissing takes only the session's id, so it isn't limited to the tab named in the banner.
 */
function EndedBannerRow({ sessionId, banner }: { sessionId: string; banner: EndedBanner }) {
  const { colors } = useUnistyles().theme;
  const { kind, tabId, url } = banner;
  const hasFailed = kind === 'failed';
  // `FAILURE_COLOR` is declared further down. That works because it is read during render, after
  // the module has been evaluated.
  const color = hasFailed ? FAILURE_COLOR : colors.textSecondary;
  const news = hasFailed
    ? t('browser.tabFailed', { reason: banner.reason })
    : t('browser.tabsSuspended', { label: paneEndedLabel(url, banner.title), count: banner.count });
  // Built once for both forms of the row below. The hint about reopening appears only with a
  // `url`, the same condition that makes the row pressable.
  const text = (
    <Text numberOfLines={1} style={[styles.newsText, { color: inkOf(color, colors) }]}>
      {news}
      {url && t('browser.reopenHint')}
    </Text>
  );
  return (
    <View style={[styles.banner, hasFailed && styles.failure]} testID={`cef-pane-ended-${kind}-${tabId}`}>
      {url ? (
        <PlainPressable
          onPress={() => paneWork(retryFailedCefBrowserPaneTab(sessionId, tabId))}
          style={styles.news}
          testID={`cef-pane-ended-reopen-${tabId}`}
        >
          {text}
        </PlainPressable>
      ) : (
        <View role="alert" style={styles.news} testID={`cef-pane-ended-reopen-${tabId}`}>
          {text}
        </View>
      )}
      <PlainPressable
        accessibilityLabel={t('browser.dismissEnded')}
        onPress={() => paneWork(dismissEndedCefBrowserPaneTabs(sessionId))}
        style={styles.dismiss}
        testID={`cef-pane-ended-dismiss-${tabId}`}
      >
        <Icon name="close" size={14} color={colors.textSecondary} />
      </PlainPressable>
    </View>
  );
}

/**
 * The same red as the background in `styles.failure`: dc, 26 and 26 in hexadecimal are 220, 38 and
 * 38. Change both together.
 */
const FAILURE_COLOR = '#dc2626';

/**
 * The banner is 24 high, which the 24 by 24 dismiss button fills exactly. `minWidth: 0` on `news`
 * lets a long text shrink to an ellipsis instead of pushing that button out of the row.
 */
const styles = StyleSheet.create((theme) => ({
  chrome: {
    borderBottomWidth: 1,
    borderBottomColor: theme.colors.divider,
    backgroundColor: theme.colors.surfaceHigh,
  },
  toolbar: {
    height: CEF_BROWSER_TOOLBAR_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: ui.space[2],
    backgroundColor: theme.colors.surface,
  },
  banner: {
    height: 24,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: ui.space[3],
    paddingRight: ui.space[1],
    backgroundColor: theme.colors.surfaceRipple,
  },
  failure: { backgroundColor: 'rgba(220,38,38,0.12)' },
  news: { flex: 1, minWidth: 0 },
  newsText: ui.type.caption,
  dismiss: { width: 24, height: 24, alignItems: 'center', justifyContent: 'center' },
}));
