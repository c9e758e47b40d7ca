/** Shows the sources of a machine's models, and which task uses which model. All changes are made through `actions`. */
import { type ReactNode, useState } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useChoiceKeys } from '@/components/ui/useChoiceKeys';
import { useBriefly } from '@/hooks/useBriefly';
import { useWindowValue } from '@/hooks/useWindowValue';
import { buildSources, type ModelSourcesData } from '@/sync/models/modelSources';
import { type UsageRowKey, usageOf } from '@/sync/models/usageRows';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SourcesTab } from './SourcesTab';
import { UsageTab } from './UsageTab';

const HIGHLIGHT_MS = 2_400;
/** In a narrower window, the tabs stand one above the other. */
const STACKED_BELOW = 640;
const TABS = ['sources', 'usage'] as const;

/** Each action reports its own failure. A missing action isn't possible here, and its control is hidden. */
export type ModelSettingsActions = {
  /** Null returns to the automatic choice. */
  onPick: (row: UsageRowKey, value: string | null) => void;
  onAddSubscription?: () => void;
  /** Signs in or, if the user is signed in, tops up the balance. */
  onManaged?: () => void;
  onAddKey?: () => void;
  onImportKeys?: () => void;
  onEditKey: (profileId: string) => void;
  /** Makes this model summarise long conversations for all models with the same key. */
  onSetGroupCompress: (profileId: string) => Promise<unknown>;
  onSubscriptionManage: (vendorId: string, action: 'recheck' | 'disconnect') => Promise<unknown>;
  onOwnEndpoint?: (row: MediaRowKey) => void;
};

export type MediaRowKey = Exclude<UsageRowKey, 'chat' | 'light'>;

export function ModelSettingsV4({
  data,
  busy,
  actions,
  advanced,
}: {
  data: ModelSourcesData;
  /** Whether a choice is being saved. */
  busy: boolean;
  actions: ModelSettingsActions;
  advanced: ReactNode;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const isNarrow = useWindowValue(({ width }) => width < STACKED_BELOW);
  const [tab, setTab] = useState<(typeof TABS)[number]>('sources');
  const [isAdvancedOpen, setAdvancedOpen] = useState(false);
  const [highlighted, highlight] = useBriefly<string>(HIGHLIGHT_MS);
  const keysOf = useChoiceKeys(TABS.length, TABS.indexOf(tab), (index) => setTab(TABS[index] ?? tab));

  const sources = buildSources(data);
  const models = sources.reduce((count, source) => count + source.models.length, 0);
  const words = {
    sources: {
      title: `① ${t('modelV4.tabSources')}`,
      subtitle: models
        ? t('modelV4.tabSourcesSub', { sources: sources.length, models })
        : t('modelV4.tabSourcesEmpty'),
    },
    usage: { title: `② ${t('modelV4.tabUsage')}`, subtitle: t('modelV4.tabUsageSub') },
  };

  return (
    <View style={styles.page}>
      <View accessibilityRole="tablist" style={[styles.tabs, isNarrow && styles.stacked]}>
        {TABS.map((key, index) => (
          <View key={key} style={[styles.place, !isNarrow && styles.half]}>
            {index > 0 && !isNarrow && <Icon name="arrow-forward" size={18} color={textSecondary} />}
            <Pressable
              {...keysOf(index)}
              accessibilityRole="tab"
              aria-selected={key === tab}
              onPress={() => setTab(key)}
              style={[styles.tab, key === tab && styles.selectedTab]}
              testID={`model-tab-${key}`}
            >
              <Text style={styles.title}>{words[key].title}</Text>
              <Text numberOfLines={2} style={styles.subtitle}>
                {words[key].subtitle}
              </Text>
            </Pressable>
          </View>
        ))}
      </View>
      {tab === 'sources' ? (
        <SourcesTab
          data={data}
          sources={sources}
          uses={usageOf(data, sources)}
          highlighted={highlighted}
          actions={actions}
        />
      ) : (
        <UsageTab
          data={data}
          sources={sources}
          busy={busy}
          actions={actions}
          onShowSources={(sourceKey) => {
            setTab('sources');
            if (sourceKey) highlight(sourceKey);
          }}
          advanced={advanced}
          isAdvancedOpen={isAdvancedOpen}
          onToggleAdvanced={() => setAdvancedOpen(!isAdvancedOpen)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[4] },
  tabs: { flexDirection: 'row', gap: ui.space[2] },
  stacked: { flexDirection: 'column' },
  place: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  half: { flex: 1 },
  // The active tab has a thicker border, which must not move its label.
  tab: {
    flex: 1,
    alignSelf: 'stretch',
    gap: ui.space[1],
    margin: 1,
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[3],
    borderWidth: 1,
    borderRadius: ui.radius.card,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.groupped.card,
  },
  selectedTab: { margin: 0, borderWidth: 2, borderColor: theme.colors.text },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
