/** The sidebar of a wide window: icons for the app's main pages and, unless collapsed, a panel beside them. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useWobbaDesktopShellState } from '@/components/wobba/desktop/desktopShellState';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { ui } from '@/theme/sizeTokens';
import { MachineSelector } from './MachineSelector';
import { WobbaIconRail } from './WobbaIconRail';
import { WobbaListPanel } from './WobbaListPanel';

export function WobbaDesktopSidebar({
  settingsPanel,
  forceExpanded = false,
}: {
  /** Replaces the panel on settings pages, and while the machine offers no personas. */
  settingsPanel: ReactNode;
  /** For the drawer that replaces a sidebar. It is always expanded, and the shell's toggle covers its corner. */
  forceExpanded?: boolean;
}) {
  const { collapsed, settingsRoute } = useWobbaDesktopShellState();
  const listsPersonas = useWobbaHomeMode() === 'wobba' && !settingsRoute;
  const isOpen = forceExpanded || !collapsed;
  return (
    <View style={styles.sidebar}>
      <WobbaIconRail inDrawer={forceExpanded} />
      <View style={[styles.panel, !isOpen && styles.away]}>
        {/* Stays mounted while the personas are visible, to keep its state. */}
        <View style={[styles.fill, listsPersonas && styles.away]}>{settingsPanel}</View>
        {isOpen && listsPersonas && <WobbaListPanel inDrawer={forceExpanded} />}
        {/* Also shown while the chosen machine can't be reached, since it leads to the others. */}
        {isOpen && !settingsRoute && (
          <View style={styles.machine}>
            <MachineSelector placement="top-start" />
          </View>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  sidebar: { flex: 1, flexDirection: 'row' },
  panel: {
    flex: 1,
    minWidth: 0,
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: theme.colors.divider,
  },
  fill: { flex: 1 },
  machine: {
    padding: ui.space[1],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  away: { display: 'none' },
}));
