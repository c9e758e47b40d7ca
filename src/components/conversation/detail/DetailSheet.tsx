/** The frame of a page that opens from an entry in the detail panel. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { CloseButton } from './detailParts';

export type DetailSheetProps = {
  /** Shows beside the close button. */
  top: ReactNode;
  title: string;
  onClose: () => void;
  children: ReactNode;
  testID?: string;
};

export function DetailSheet({ top, title, onClose, children, testID }: DetailSheetProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <ScreenScroll
      contentContainerStyle={[styles.page, { paddingBottom: bottom + ui.space[6] }]}
      testID={testID}
    >
      <View style={styles.top}>
        <View style={styles.topContent}>{top}</View>
        <CloseButton label={t('i18nWobba.closeDetails')} onPress={onClose} testID="detail-sheet-close" />
      </View>
      <Text accessibilityRole="header" aria-level={2} selectable style={styles.title}>
        {title}
      </Text>
      {children}
    </ScreenScroll>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[2], paddingTop: ui.space[4], paddingHorizontal: ui.space[5] },
  top: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  topContent: { flex: 1, minWidth: 0 },
  title: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text },
}));
