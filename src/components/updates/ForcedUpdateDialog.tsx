/** A dialog with a single action that can't be dismissed. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalFooter } from '@/components/ui/modalCard/AppModalZones';
import { MODAL_TYPOGRAPHY } from '@/components/ui/modalCard/cardRules';
import { useDialogWords } from '@/components/ui/modalCard/dialogWords';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { Text } from '@/components/ui/Text';
import { DialogContent } from '@/modal/DialogContent';
import { openWithOs } from '@/platform/openWithOs';
import { checkForOtaUpdate, reloadApp } from '@/sync/ota/otaUpdates';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { ForcedUpdate } from './forcedUpdate';
import { UpdateBadge } from './UpdateBadge';

type RequiredUpdate = Exclude<ForcedUpdate, { kind: 'none' }>;

export function ForcedUpdateDialog({ update, checking }: { update: RequiredUpdate; checking: boolean }) {
  const { title, body, label, goOn } = demandOf(update);
  const isDownloading = update.kind === 'ota-downloading';
  return (
    <AppModal visible variant="center" width={400} dismissOnBackdrop={false} onClose={() => {}}>
      <Heading title={title} isDownloading={isDownloading} />
      <DialogContent message={body} />
      <AppModalFooter>
        <ModalButton label={label} compact={false} grow disabled={isDownloading && checking} onPress={goOn} />
      </AppModalFooter>
    </AppModal>
  );
}

function Heading({ title, isDownloading }: { title: string; isDownloading: boolean }) {
  const { titleId } = useDialogWords();
  return (
    <View style={styles.heading}>
      <UpdateBadge stage={isDownloading ? 'downloading' : 'available'} />
      <Text id={titleId} accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
    </View>
  );
}

function demandOf(update: RequiredUpdate): { title: string; body: string; label: string; goOn: () => void } {
  switch (update.kind) {
    case 'native':
      return {
        title: t('updateBanner.forceNativeTitle'),
        body: t('updateBanner.forceNativeBody', { version: update.version ?? '' }),
        label: t('updateBanner.forceNativeAction'),
        // If the store's address can't be opened, the dialog stays and says what is needed.
        goOn: () => void openWithOs(update.url).catch(() => {}),
      };
    case 'ota-ready':
      return {
        title: t('updateBanner.forceOtaTitle'),
        body: update.message || t('updateBanner.forceOtaBody'),
        label: t('updateBanner.forceOtaAction'),
        goOn: reloadApp,
      };
    case 'ota-downloading':
      return {
        title: t('updateBanner.forceOtaTitle'),
        body: update.message || t('updateBanner.forceOtaDownloading'),
        label: t('updateBanner.forceRetry'),
        goOn: () => void checkForOtaUpdate({ force: true }),
      };
  }
}

const styles = StyleSheet.create((theme) => ({
  heading: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[6],
    paddingTop: ui.space[6],
  },
  title: { ...MODAL_TYPOGRAPHY.title, ...semiBoldText(), color: theme.colors.text, flex: 1 },
}));
