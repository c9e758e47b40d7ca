/** The way from a conversation's header to the cards that wait in it. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { awaitingCount } from '@/attention/decisionViews';
import { FilePreviewHostContext, pushPreview } from '@/components/files/previewPush';
import { CountBadge } from '@/components/ui/CountBadge';
import { IconButton } from '@/components/ui/IconButton';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { useWindowValue } from '@/hooks/useWindowValue';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { useDecisionView } from './useDecisionViews';
import { WobbaPendingCards } from './WobbaPendingCards';

const SHEET_HEIGHT_RATIO = 0.85;

/** @param sourceMachineId absent for the cards of every machine; null while the machine isn't known */
export function usePendingCount(sessionId: string, sourceMachineId?: string | null): number {
  return awaitingCount(useDecisionView(sessionId, sourceMachineId));
}

export function WobbaPendingEntry({
  sessionId,
  machineId,
}: {
  sessionId: string;
  machineId?: string | null;
}) {
  const { theme } = useUnistyles();
  const [isOpen, setIsOpen] = useState(false);
  const maxHeight = useWindowValue((window) => Math.floor(window.height * SHEET_HEIGHT_RATIO));
  // A persona's cards may come from any machine on which it works.
  const isPersona = useWobbaForMainThread(sessionId) !== null;
  const sourceMachineId = machineId || (isPersona ? undefined : null);
  const count = usePendingCount(sessionId, sourceMachineId);
  const close = () => setIsOpen(false);
  // The sheet would lie over the preview of a card's file.
  const previewHost = {
    open: (href: string) => {
      close();
      pushPreview(href);
    },
  };
  // The sheet stays while it is open, also when its last card was answered.
  if (count === 0 && !isOpen) return null;
  return (
    <>
      <IconButton
        icon="file-tray-outline"
        label={t('i18nWobba.pendingCount', { count })}
        color={theme.colors.header.tint}
        hitSlop={12}
        onPress={() => setIsOpen(true)}
        testID="pending-entry"
      >
        <View style={styles.badge}>
          <CountBadge count={count} urgent />
        </View>
      </IconButton>
      <AppModal visible={isOpen} onClose={close} avoidKeyboard cardStyle={{ maxHeight }}>
        <AppModalHeader title={t('i18nWobba.pending')} onClose={close} />
        <AppModalBody>
          <FilePreviewHostContext value={previewHost}>
            <WobbaPendingCards
              wobbaId={sessionId}
              sourceMachineId={sourceMachineId}
              quoteSessionId={sessionId}
              onQuoted={close}
            />
          </FilePreviewHostContext>
        </AppModalBody>
      </AppModal>
    </>
  );
}

const styles = StyleSheet.create({ badge: { position: 'absolute', top: -2, right: -4 } });
