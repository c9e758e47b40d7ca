/**
 * Stand-ins for what a browser or the local platform lacks: rooms for calls, screens to control, an agent box, a phone
 * with its own agent host, a store, and other apps that share something.
 */
import { ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { BoxControls, PhoneUseControls } from './controls/BoxControls';
import { CallControls } from './controls/CallControls';
import { RemoteControlControls } from './controls/RemoteControlControls';
import { ShareControls } from './controls/ShareControls';
import { TopUpControls } from './controls/TopUpControls';

export function ControlsPage() {
  return (
    <ScrollView testID="controls-page" style={styles.page} contentContainerStyle={styles.content}>
      <CallControls />
      <RemoteControlControls />
      <BoxControls />
      <PhoneUseControls />
      <TopUpControls />
      <ShareControls />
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
