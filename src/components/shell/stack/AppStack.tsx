/** The navigation stack that contains every screen of the app. */
import { type NativeStackNavigationOptions, Stack, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { useReopenKeptPlace } from '@/components/navigation/keptPlace';
import { NAV_ROUTE_KINDS } from '@/components/navigation/navRouteKinds';
import { createHeader } from '@/components/ui/header/createHeader';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useFocusOnReturn } from '@/hooks/useFocusOnReturn';
import type { Theme } from '@/theme/themeTypes';
import { semiBoldText } from '@/theme/typography';
import { firstScreenStands } from '@/utils/firstScreen';
import { idleTask } from '@/utils/whenIdle';
import { BesidePanels } from './BesidePanels';
import { stackScreens } from './stackScreens';
import { useHomeWhenSignedOut } from './useHomeWhenSignedOut';
import { useStorefrontRedirect } from './useStorefrontRedirect';

/**
 * The options of a screen are the stack's defaults with its entry from stackScreens spread over
 * them, so the entry wins, and a route without one gets the defaults alone. Routes in
 * NAV_ROUTE_KINDS are rendered bare, since they are the panels and sheets for which BesidePanels
 * makes the other screens give way.
 */
export function AppStack() {
  const { theme } = useUnistyles();
  const split = useIsTablet();
  useStorefrontRedirect();
  useHomeWhenSignedOut();
  useReopenKeptPlace();
  useEffect(() => idleTask(firstScreenStands), []);

  const defaults = defaultOptions(theme);
  // Depends on the device class: when it changes, a panel turns from a native screen into a
  // transparent modal or back.
  const screens = stackScreens(split);
  return (
    <Stack
      initialRouteName="index"
      screenOptions={({ route }) => ({ ...defaults, ...screens.get(route.name) })}
      screenLayout={({ route, navigation, children }) =>
        NAV_ROUTE_KINDS.has(route.name) ? (
          children
        ) : (
          <BesidePanels routeKey={route.key} navigation={navigation}>
            {children}
            <FocusOnReturn />
          </BesidePanels>
        )
      }
    />
  );
}

/** Rendered after the screen, which may want to move the focus itself. */
function FocusOnReturn() {
  // The focus is that of the screen around this component, so it has to be rendered inside the
  // screen layout. AppStack itself lies outside its screens.
  useFocusOnReturn(useIsFocused());
  return null;
}

/**
 * The merge with a screen's options is shallow: a screen that sets `headerStyle` replaces the
 * whole object, including the background colour.
 */
function defaultOptions({ colors }: Theme): NativeStackNavigationOptions {
  return {
    header: createHeader,
    headerShadowVisible: false,
    headerStyle: { backgroundColor: colors.header.background },
    headerTintColor: colors.header.tint,
    headerTitleStyle: { color: colors.header.tint, ...semiBoldText() },
    contentStyle: { backgroundColor: colors.surface },
  };
}
