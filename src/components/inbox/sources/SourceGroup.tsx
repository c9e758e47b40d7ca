import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { previewRows } from '@/sync/inbox/connectorLists';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export type Folding = { isOpen: boolean; open: () => void };

/** A card of rows. A folded one shows only the first, and one without rows nothing. */
export function SourceGroup({
  title,
  rows,
  folding,
  testID,
}: {
  title: string;
  rows: readonly ReactNode[];
  /** Without it all rows show. */
  folding?: Folding;
  testID: string;
}) {
  const { colors } = useUnistyles().theme;
  const shown = previewRows(rows, folding?.isOpen ?? true);
  if (rows.length === 0) return null;
  return (
    <ItemGroup
      title={
        <View style={styles.head}>
          <Text accessibilityRole="header" aria-level={2} numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          {shown.hasMore && (
            <Button
              label={t('inbox.seeAll')}
              trailing={<Icon name="chevron-forward" size={14} color={colors.textLink} />}
              size="compact"
              variant="ghost"
              style={styles.more}
              textStyle={styles.moreLabel}
              onPress={folding?.open}
              testID={`${testID}-see-all`}
            />
          )}
        </View>
      }
      style={styles.group}
      testID={testID}
    >
      {shown.rows}
    </ItemGroup>
  );
}

const styles = StyleSheet.create((theme) => ({
  // The group brings a margin of its own, and the search field above it none.
  group: { marginHorizontal: -ui.space[4] },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: ui.space[2] },
  title: {
    ...ui.type.secondary,
    flexShrink: 1,
    letterSpacing: 0.1,
    textTransform: 'uppercase',
    color: theme.colors.groupped.sectionTitle,
  },
  more: { marginRight: -buttonTextInset('compact') },
  moreLabel: { color: theme.colors.textLink },
}));
