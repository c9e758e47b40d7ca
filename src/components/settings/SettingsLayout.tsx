/** Gives each settings page its title in the stack's header. Today no sidebar frames them. */
import { Navigator, Stack, StackRouter, usePathname } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { createDrillDownHeader } from '@/components/shell/header/createHeader';
import { t } from '@/text';
import { findSettingsDestinationByPath } from './settingsDestinations';

export function SettingsLayout() {
  const destination = findSettingsDestinationByPath(usePathname());
  const title = destination?.meta?.title ?? t('settings.title');
  // A standalone page has a top bar of its own.
  const headerShown = destination?.chrome !== 'standalone';
  return (
    <>
      <Stack.Screen options={{ title, headerShown, header: createDrillDownHeader }} />
      <Navigator router={settingsRouter}>
        <OpenPages />
      </Navigator>
    </>
  );
}

/** The page in front, and the one that going back leads to: it keeps its filters and its scroll position. */
function OpenPages() {
  // Without `NavigationContent`, no page would count as focused.
  const { state, descriptors, NavigationContent } = Navigator.useContext();
  const front = state.routes[state.index]?.key;
  return (
    <NavigationContent>
      <View style={styles.fill}>
        {state.routes.slice(-2).map(({ key }) => (
          <View key={key} aria-hidden={key !== front} style={[styles.layer, key !== front && styles.away]}>
            {descriptors[key]?.render()}
          </View>
        ))}
      </View>
    </NavigationContent>
  );
}

/** Whoever dismisses all screens means those of the app's stack, and not only the pages opened within the settings. */
const settingsRouter: typeof StackRouter = (options) => {
  const router = StackRouter(options);
  return {
    ...router,
    getStateForAction: (state, action, config) =>
      action.type === 'POP_TO_TOP' ? null : router.getStateForAction(state, action, config),
  };
};

const styles = StyleSheet.create({
  fill: { flex: 1 },
  layer: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  away: { opacity: 0, pointerEvents: 'none', _web: { visibility: 'hidden' } },
});
