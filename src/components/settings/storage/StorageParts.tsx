import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Item } from '@/components/ui/Item';
import { layout } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { formatBinarySize, storageCategoryTexts } from './storageTexts';

/** For content between the cards. */
export function StorageColumn({ children }: { children: ReactNode }) {
  return <View style={styles.column}>{children}</View>;
}

/** Aligned with the titles of the cards below. */
export function StorageHeading({ children }: { children: ReactNode }) {
  return (
    <StorageColumn>
      <Text accessibilityRole="header" aria-level={2} numberOfLines={1} style={styles.heading}>
        {children}
      </Text>
    </StorageColumn>
  );
}

/** The title of a card, above its rows. */
export function CardTitle({ title, text, color }: { title: string; text?: string; color?: string }) {
  return (
    <View style={styles.cardHead}>
      <Text accessibilityRole="header" aria-level={3} style={[styles.cardTitle, color && { color }]}>
        {title}
      </Text>
      {!!text && <Text style={styles.text}>{text}</Text>}
    </View>
  );
}

/** A sentence below the rows of a card. */
export function CardNote({ children }: { children: string }) {
  return <Text style={[styles.text, styles.note]}>{children}</Text>;
}

export function SizeRow({ title, bytes, testID }: { title: string; bytes: number; testID?: string }) {
  return <Item title={title} detail={formatBinarySize(bytes)} testID={testID} />;
}

export function CategoryRow({
  id,
  total,
  cleanable,
  isProtected = false,
  note,
  testID,
}: {
  id: string;
  total: number;
  cleanable: number;
  isProtected?: boolean;
  note?: string;
  testID: string;
}) {
  const { title, description } = storageCategoryTexts(id);
  const size = t('storage.categorySize', {
    total: formatBinarySize(total),
    cleanable: formatBinarySize(cleanable),
  });
  return (
    <Item
      title={isProtected ? t('storage.protectedCategory', { name: title }) : title}
      titleEnd={size}
      subtitle={[description, note].filter(Boolean).join('\n')}
      testID={testID}
    />
  );
}

/** Frees the space that the card above shows. */
export function StorageButton({
  label,
  busy,
  disabled = false,
  onPress,
  testID,
}: {
  label: string;
  busy: boolean;
  disabled?: boolean;
  onPress: () => void;
  testID: string;
}) {
  return (
    <StorageColumn>
      <Button
        label={label}
        accessibilityLabel={busy ? t('storage.processing') : label}
        variant="secondary"
        loading={busy}
        disabled={disabled}
        onPress={onPress}
        style={styles.button}
        testID={testID}
      />
    </StorageColumn>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    marginTop: ui.space[3],
    paddingHorizontal: ui.space[4],
  },
  heading: {
    ...ui.type.body,
    ...semiBoldText(),
    marginTop: ui.space[3],
    paddingHorizontal: ui.space[3],
    color: theme.colors.text,
  },
  cardHead: { gap: ui.space[1], paddingTop: ui.space[4], paddingHorizontal: ui.space[4] },
  cardTitle: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  text: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  note: { paddingBottom: ui.space[4], paddingHorizontal: ui.space[4] },
  button: { alignSelf: 'flex-start' },
}));
