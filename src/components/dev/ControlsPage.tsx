/**
 * All shared controls on one page, for developers who build or change one. Each family has a section in a
 * file of its own.
 */

import { ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { AvatarControls } from './controls/AvatarControls';
import { BoxControls, PhoneUseControls } from './controls/BoxControls';
import { ButtonControls } from './controls/ButtonControls';
import { CallControls } from './controls/CallControls';
import { ComposerControls } from './controls/ComposerControls';
import { ConnectorControls } from './controls/ConnectorControls';
import { ConversationControls } from './controls/ConversationControls';
import { FieldControls } from './controls/FieldControls';
import { HoverControls } from './controls/HoverControls';
import { IconControls } from './controls/IconControls';
import { ListControls } from './controls/ListControls';
import { LoadControls } from './controls/LoadControls';
import { MascotControls } from './controls/MascotControls';
import { MenuControls } from './controls/MenuControls';
import { NoticeControls } from './controls/NoticeControls';
import { OverlayControls } from './controls/OverlayControls';
import { PageControls } from './controls/PageControls';
import { PhoneAbilityControls } from './controls/PhoneAbilityControls';
import { PressableControls } from './controls/PressableControls';
import { ProgressControls } from './controls/ProgressControls';
import { QRCodeControls } from './controls/QRCodeControls';
import { QuotaControls } from './controls/QuotaControls';
import { RemoteControlControls } from './controls/RemoteControlControls';
import { ShareControls } from './controls/ShareControls';
import { ToolCardControls } from './controls/ToolCardControls';
import { TopUpControls } from './controls/TopUpControls';
import { VirtualListControls } from './controls/VirtualListControls';
import { VoiceControls } from './controls/VoiceControls';

export function ControlsPage() {
  return (
    <ScrollView testID="controls-page" style={styles.page} contentContainerStyle={styles.content}>
      <ButtonControls />
      <PressableControls />
      <FieldControls />
      <ComposerControls />
      <VoiceControls />
      <CallControls />
      <RemoteControlControls />
      <BoxControls />
      <PhoneUseControls />
      <ConversationControls />
      <ListControls />
      <PageControls />
      <NoticeControls />
      <LoadControls />
      <VirtualListControls />
      <IconControls />
      <AvatarControls />
      <MascotControls />
      <QRCodeControls />
      <HoverControls />
      <OverlayControls />
      <MenuControls />
      <ToolCardControls />
      <ProgressControls />
      <QuotaControls />
      <TopUpControls />
      <ShareControls />
      <PhoneAbilityControls />
      <ConnectorControls />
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
