import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { AppModalBody } from '@/components/ui/modalCard/AppModalZones';
import { MODAL_TYPOGRAPHY } from '@/components/ui/modalCard/cardRules';
import { useDialogWords } from '@/components/ui/modalCard/dialogWords';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

/** The part between title and buttons: the message, and the fields below it. */
export function DialogContent({ message, children }: { message?: string; children?: ReactNode }) {
  const { descriptionId } = useDialogWords();
  return (
    <AppModalBody contentContainerStyle={styles.content}>
      {!!message && (
        // Errors get copied into reports.
        <Text id={descriptionId} selectable style={styles.message}>
          {message}
        </Text>
      )}
      {children}
    </AppModalBody>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: { paddingHorizontal: ui.space[6], paddingTop: 18, paddingBottom: 22, gap: ui.space[4] },
  message: { ...MODAL_TYPOGRAPHY.body, ...Typography.default(), color: theme.colors.textSecondary },
}));
