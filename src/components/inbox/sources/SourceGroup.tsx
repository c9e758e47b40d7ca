import type { ReactNode } from 'react';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { CatalogueList } from '@/components/ui/CatalogueGrid';
import { Icon } from '@/components/ui/icons/Icon';
import { Section } from '@/components/ui/SectionHeading';
import { previewRows } from '@/sync/inbox/connectorLists';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export type Folding = { isOpen: boolean; open: () => void };

/** A folded group shows only its first rows. A group without rows shows nothing. */
export function SourceGroup({
  title,
  rows,
  folding,
  testID,
}: {
  title: string;
  rows: readonly ReactNode[];
  /** Without this, all rows show. */
  folding?: Folding;
  testID: string;
}) {
  const { textLink } = useUnistyles().theme.colors;
  const shown = previewRows(rows, folding?.isOpen ?? true);
  if (rows.length === 0) return null;
  return (
    <Section
      title={title}
      end={
        shown.hasMore && (
          <Button
            label={t('inbox.seeAll')}
            size="compact"
            variant="ghost"
            textStyle={styles.link}
            trailing={<Icon name="chevron-forward" size={14} color={textLink} />}
            onPress={folding?.open}
            testID={`${testID}-see-all`}
          />
        )
      }
      style={styles.group}
      testID={testID}
    >
      <CatalogueList>{shown.rows}</CatalogueList>
    </Section>
  );
}

const styles = StyleSheet.create((theme) => ({
  group: { marginTop: ui.space[4] },
  link: { color: theme.colors.ink.textLink },
}));
