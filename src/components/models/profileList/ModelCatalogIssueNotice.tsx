/** Reports problems in the platform's model catalogue to those who operate it. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import type { ModelCatalogIssue } from '@/sync/models/managedCatalogue';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export function ModelCatalogIssueNotice({
  issues,
  testID = 'model-catalog-issue-notice',
}: {
  issues: readonly ModelCatalogIssue[];
  testID?: string;
}) {
  if (issues.length === 0) return null;
  return (
    <View style={styles.box} testID={testID}>
      {issues.map(({ kind, field, edition }) => {
        const id = `model-catalog-issue-notice-${kind}-${field}`;
        return (
          <View key={id} style={styles.issue} testID={id}>
            <Text style={styles.title} testID={`${id}-title`}>
              {t('modelCatalog.declaredModelMissing.title')}
            </Text>
            <Text style={styles.field} testID={`${id}-field`}>
              {t('modelCatalog.declaredModelMissing.field', { field })}
            </Text>
            <Text style={styles.body} testID={`${id}-body`}>
              {t('modelCatalog.declaredModelMissing.body', { edition, field })}
            </Text>
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  box: {
    gap: ui.space[3],
    padding: 12,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: theme.colors.divider,
  },
  issue: { gap: ui.space[1] },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  field: { ...ui.type.bodySmall, color: theme.colors.text },
  body: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
