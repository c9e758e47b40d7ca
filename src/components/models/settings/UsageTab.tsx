/** The tasks of a machine's agents, each with the model that it uses. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { Text } from '@/components/ui/Text';
import type { ModelSource, ModelSourcesData } from '@/sync/models/modelSources';
import { USAGE_ROWS } from '@/sync/models/usageRows';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { ModelSettingsActions } from './ModelSettingsV4';
import { sectionStyles } from './sectionStyles';
import { UsageRow } from './UsageRow';

export function UsageTab({
  data,
  sources,
  busy,
  actions,
  onShowSources,
  advanced,
  isAdvancedOpen,
  onToggleAdvanced,
}: {
  data: ModelSourcesData;
  sources: readonly ModelSource[];
  busy: boolean;
  actions: ModelSettingsActions;
  /** With a key, that source is highlighted. */
  onShowSources: (sourceKey?: string) => void;
  advanced: ReactNode;
  isAdvancedOpen: boolean;
  onToggleAdvanced: () => void;
}) {
  return (
    <View style={styles.tab}>
      <Text style={sectionStyles.note}>{t('modelV4.usageIntro')}</Text>
      {!sources.some(({ usable }) => usable) && (
        <SettingsCard testID="model-usage-no-sources">
          <Text style={styles.title}>{t('modelV4.noSourcesBanner')}</Text>
          <Text style={sectionStyles.note}>{t('modelV4.noSourcesBannerHint')}</Text>
          <Button
            size="compact"
            label={t('modelV4.goAddSource')}
            onPress={() => onShowSources()}
            style={sectionStyles.save}
          />
        </SettingsCard>
      )}
      <SettingsCard style={styles.rows}>
        {USAGE_ROWS.map((row, index) => (
          <View key={row} style={index > 0 && styles.divided}>
            <UsageRow
              row={row}
              data={data}
              sources={sources}
              busy={busy}
              actions={actions}
              onShowSource={onShowSources}
            />
          </View>
        ))}
      </SettingsCard>
      <DisclosureRow
        label={t('modelV4.advanced')}
        isOpen={isAdvancedOpen}
        onPress={onToggleAdvanced}
        testID="model-advanced"
      />
      {isAdvancedOpen && advanced}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  tab: { gap: ui.space[3] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  rows: { gap: 0, paddingVertical: 0 },
  divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.divider },
}));
