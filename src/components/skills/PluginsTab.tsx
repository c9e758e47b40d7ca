/** The plugins of a machine, by category, and what adds entries to the app's interface. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PluginRow } from '@/components/plugins/PluginRow';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { PageSearchBar } from '@/components/ui/page/PageTitleBlock';
import { Section } from '@/components/ui/SectionHeading';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import {
  type PluginOriginFilter,
  pluginCategoryLabel,
  pluginListSections,
  pluginOriginFilters,
  pluginOriginLabel,
} from '@/sync/hostPlugins/pluginListView';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { SlotDiagnosticsCard } from './SlotDiagnosticsCard';
import { UserSlotsManager } from './UserSlotsManager';
import type { PluginList } from './usePluginList';

const CELL_WIDTH = 340;
const GRID_GAP = 10;
const GRID_WIDTH = 2 * CELL_WIDTH + GRID_GAP;

export type PluginsTabProps = {
  list: PluginList;
  /** The plugins of the list that this app shows. */
  visible: readonly HostPlugin[];
  onOpen: (pluginId: string) => void;
};

export function PluginsTab({ list, visible, onOpen }: PluginsTabProps) {
  const [query, setQuery] = useState('');
  const [origin, setOrigin] = useState<PluginOriginFilter>('all');
  const { width, gutter } = useContentWidth();
  const fitsTwo = width - 2 * gutter >= GRID_WIDTH;
  const origins = pluginOriginFilters(visible);
  const sections = pluginListSections(visible, { query, origin });

  return (
    <View style={styles.tab}>
      <UserSlotsManager />
      <SlotDiagnosticsCard plugins={list.plugins} />
      <PageSearchBar
        value={query}
        onChangeText={setQuery}
        found={list.loading ? undefined : sections.reduce((count, { plugins }) => count + plugins.length, 0)}
        placeholder={t('skills.pluginSearchPlaceholder')}
        testID="plugin-search"
      />
      {list.error && (
        <LoadErrorState
          variant="banner"
          error={list.error}
          humanMessage={t('skills.pluginsLoadFailed')}
          onRetry={list.reload}
          retrying={list.loading}
        />
      )}
      {/* A filter that no longer finds anything must still offer a way out. */}
      {(origins.length > 2 || origin !== 'all') && (
        <SegmentedTabs
          items={origins.map((key) => ({
            key,
            label: key === 'all' ? t('skills.pluginSourceAll') : pluginOriginLabel(key),
          }))}
          active={origin}
          onChange={setOrigin}
          testIdPrefix="plugin-origin"
        />
      )}
      {sections.map(({ category, plugins }) => (
        <Section
          key={category ?? ''}
          title={category === null ? t('skills.pluginFeatured') : pluginCategoryLabel(category)}
          style={styles.group}
        >
          <View style={styles.grid}>
            {plugins.map((plugin) => (
              <View key={plugin.id} style={fitsTwo ? styles.cell : styles.wholeLine}>
                <PluginRow
                  plugin={plugin}
                  onOpen={() => onOpen(plugin.id)}
                  onToggle={(enabled) => list.toggle(plugin, enabled)}
                  onUpgrade={() => list.upgrade(plugin)}
                  installing={list.isInstalling(plugin)}
                />
              </View>
            ))}
          </View>
        </Section>
      ))}
      {sections.length === 0 &&
        (list.loading && visible.length === 0 ? (
          <CenteredNotice testID="load-waiting" />
        ) : (
          <CenteredNotice icon={null} title={t('skills.pluginNoResults')} />
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  tab: { gap: ui.space[4] },
  group: { width: '100%', maxWidth: GRID_WIDTH, alignSelf: 'center' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GRID_GAP },
  cell: { width: CELL_WIDTH },
  wholeLine: { width: '100%' },
});
