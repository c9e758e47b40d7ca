/**
 * All shared controls on one page, for developers who build or change one. Each family has a section in a
 * file of its own.
 */

import { ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { BoxControls, PhoneUseControls } from './controls/BoxControls';
import { CallControls } from './controls/CallControls';
import { RemoteControlControls } from './controls/RemoteControlControls';
import { TopUpControls } from './controls/TopUpControls';

export function ControlsPage() {
  return (
    <ScrollView testID="controls-page" style={styles.page} contentContainerStyle={styles.content}>
      <CallControls />
      <RemoteControlControls />
      <BoxControls />
      <PhoneUseControls />
      <TopUpControls />
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  content: {
    width: '100%',
    maxWidth: ui.content.wide,
    alignSelf: 'center',
    padding: ui.space[5],
    gap: ui.space[8],
  },
}));
