/*
 * Floats a button over the shell and, while open, lays a backdrop and a panel with the sidebar
 * beneath that button. A single `open` flag drives all of it: the button flips it, while the
 * backdrop and the back action only clear it. The sidebar is mounted just while the drawer is
 * open.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { SIDEBAR_DEFAULT_WIDTH } from '@/components/ui/layout/layoutMetrics';
import { isMacTauri, MAC_TRAFFIC_LIGHT_INSET_PT } from '@/components/ui/window/hostWindow';
import { useCloseOnBack } from '@/hooks/useCloseOnBack';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { LoadedSidebarView } from './signedInViews';

/** Opens the sidebar as a drawer, in a wide shell without room for its column. */
export function SidebarDrawerToggle() {
  const { colors } = useUnistyles().theme;
  // Kept here, so the drawer is closed again whenever the shell drops this component and later
  // brings it back.
  const [open, setOpen] = useState(false);
  // Passes null while closed, so that there is nothing for a back action to close.
  useCloseOnBack(open ? () => setOpen(false) : null);
  return (
    <>
      <View style={[styles.toggle, isMacTauri() && styles.besideTrafficLights]}>
        <Button
          iconOnly
          variant="secondary"
          size="compact"
          accessibilityLabel={t(open ? 'i18nAuth.closeSidebar' : 'i18nAuth.openSidebar')}
          leading={<Icon name={open ? 'arrow-back' : 'menu'} size={18} color={colors.text} />}
          onPress={() => setOpen(!open)}
          testID="sidebar-toggle"
        />
      </View>
      {open && (
        <>
          <Pressable
            aria-hidden
            tabIndex={-1}
            onPress={() => setOpen(false)}
            style={styles.backdrop}
            testID="sidebar-backdrop"
          />
          <View style={styles.panel}>
            <LoadedSidebarView forceExpanded />
          </View>
        </>
      )}
    </>
  );
}

const FULL_HEIGHT = { position: 'absolute', top: 0, bottom: 0, left: 0 } as const;

/**
 * The stacking order matters: backdrop 1150, panel 1180, toggle 1200. The toggle must stay above
 * the panel to close it, and the panel above the backdrop, or presses on the sidebar would close
 * the drawer.
 */
const styles = StyleSheet.create((theme) => ({
  backdrop: { ...FULL_HEIGHT, right: 0, zIndex: 1150, backgroundColor: 'rgba(0, 0, 0, 0.35)' },
  panel: {
    ...FULL_HEIGHT,
    width: SIDEBAR_DEFAULT_WIDTH,
    zIndex: 1180,
    backgroundColor: theme.colors.surface,
    boxShadow: '4px 0 16px rgba(0, 0, 0, 0.2)',
  },
  toggle: { position: 'absolute', top: ui.space[3], left: ui.space[3], zIndex: 1200 },
  // Placed right after the window buttons, within the inset that bars keep free for them.
  besideTrafficLights: { left: MAC_TRAFFIC_LIGHT_INSET_PT - ui.control.compact },
}));
