/** Shows the title of each settings page: in the stack's header or, beside the settings sidebar, above the page. */
import { Navigator, Stack, StackRouter, usePathname, useRoute } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { findSettingsDestinationByPath } from '@/components/navigation/settingsDestinations';
import { useSettingsSidebarShell } from '@/components/navigation/useSettingsSidebarShell';
import { createDrillDownHeader } from '@/components/ui/header/createHeader';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { PageTitleBlock, pageBodyStyle } from '@/components/ui/page/PageTitleBlock';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { SettingsDetailEmbeddedProvider } from '@/components/ui/page/settingsEmbedding';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { useFocusOnReturn } from '@/hooks/useFocusOnReturn';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { asJsonObject, textOf } from '@/utils/json';
import { useWayOutOfSettings } from './pageBeforeSettings';

/** The content of these pages is wider than that of the others, and so is the heading above it. */
const WIDE_PAGES: ReadonlySet<string> = new Set(['/settings/usage', '/settings/archived-threads']);

export function SettingsLayout() {
  const destination = findSettingsDestinationByPath(usePathname());
  const besideSidebar = useSettingsSidebarShell();
  // Coming from a request that was opened by itself, the user gets the frame with the sidebar, and this is mounted twice.
  // The router forgets the second time which page it was asked for.
  const page = textOf(asJsonObject(useRoute().params).screen);
  useWayOutOfSettings();
  // A standalone page draws its own top bar, unless it has a title for the header.
  const headerShown = !besideSidebar && (destination?.chrome !== 'standalone' || destination.meta !== null);
  const title = destination?.id === 'language' ? t('settingsLanguage.title') : destination?.meta?.title;
  return (
    <>
      <Stack.Screen
        options={{ title: title ?? t('settings.title'), headerShown, header: createDrillDownHeader }}
      />
      <Navigator router={settingsRouter} initialRouteName={page || undefined}>
        <OpenPages />
      </Navigator>
    </>
  );
}

/** Renders the current page, and keeps the previous one mounted with its filters and scroll position. */
function OpenPages() {
  // Without `NavigationContent`, no page would be focused.
  const { state, descriptors, NavigationContent } = Navigator.useContext();
  const front = state.routes[state.index]?.key;
  return (
    <NavigationContent>
      <View style={styles.fill}>
        {state.routes.slice(-2).map(({ key, name }) => (
          <View key={key} aria-hidden={key !== front} style={[styles.layer, key !== front && styles.away]}>
            <PageFrame path={`/settings/${name}`} isInFront={key === front}>
              {descriptors[key]?.render()}
            </PageFrame>
          </View>
        ))}
      </View>
    </NavigationContent>
  );
}

/**
 * Beside the sidebar, the page's heading is shown above it. The structure stays the same when the window
 * changes, so the page keeps its state.
 */
function PageFrame({ path, isInFront, children }: { path: string; isInFront: boolean; children: ReactNode }) {
  useFocusOnReturn(isInFront);
  const besideSidebar = useSettingsSidebarShell();
  const { gutter } = useContentWidth();
  const destination = findSettingsDestinationByPath(path);
  const heading = besideSidebar && destination?.chrome === 'shell' ? destination.meta : null;
  return (
    <View
      // Uses the pages' background colour, which would otherwise appear only once the page's bundle has
      // loaded.
      style={[styles.fill, destination?.chrome !== 'standalone' && !isMacTauri() && styles.page]}
      testID="screen-settings"
    >
      {heading && (
        <>
          <PageTopBar />
          <View style={{ paddingHorizontal: gutter }}>
            <View style={[pageBodyStyle, !WIDE_PAGES.has(path) && styles.heading]}>
              <PageTitleBlock title={heading.title} subtitle={heading.subtitle} />
            </View>
          </View>
        </>
      )}
      <View style={styles.panel}>
        <SettingsDetailEmbeddedProvider embedded={besideSidebar && destination?.chrome === 'shell'}>
          {children}
        </SettingsDetailEmbeddedProvider>
      </View>
    </View>
  );
}

/** `dismissAll` is meant for the app's stack, and must not only close the pages within the settings. */
const settingsRouter: typeof StackRouter = (options) => {
  const router = StackRouter(options);
  return {
    ...router,
    getStateForAction: (state, action, config) =>
      action.type === 'POP_TO_TOP' ? null : router.getStateForAction(state, action, config),
  };
};

const styles = StyleSheet.create((theme) => ({
  fill: { flex: 1 },
  page: { backgroundColor: theme.colors.groupped.background },
  heading: { maxWidth: ui.content.reading },
  panel: { flex: 1, minHeight: 0 },
  layer: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  away: { opacity: 0, pointerEvents: 'none', _web: { visibility: 'hidden' } },
}));
