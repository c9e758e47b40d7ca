/** The marketplace of skills: what it recommends, a search, and installing on the machine. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { CatalogueGrid } from '@/components/ui/CatalogueGrid';
import { CatalogueRow } from '@/components/ui/CatalogueRow';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { PillBadge } from '@/components/ui/PillBadge';
import { PageSearchBar } from '@/components/ui/page/PageTitleBlock';
import { Section } from '@/components/ui/SectionHeading';
import { Text } from '@/components/ui/Text';
import type { HubSkill } from '@/sync/ops/skills';
import { formatDownloads } from '@/sync/skills/skillHub';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SkillTile } from './SkillTile';
import type { SkillHub } from './useSkillHub';

const HUB_NAME = 'SkillHub';

export function SkillHubSection({ hub }: { hub: SkillHub }) {
  const { colors } = useUnistyles().theme;
  const { text, results, searching } = hub.search;
  const error = results ? hub.search.error : hub.error;
  const entries = results ?? hub.featured;
  const found = t('skills.searchResults');
  const title = !results
    ? t('skills.popular')
    : error
      ? found
      : t('common.withNote', { text: found, note: results.length });
  return (
    <View style={styles.hub} testID="skill-hub">
      <View style={styles.heading}>
        <Icon name="storefront-outline" size={20} color={colors.text} />
        <Text role="heading" aria-level={2} style={styles.name}>
          {HUB_NAME}
        </Text>
        <Text style={styles.caption}>{t('i18nMerge.skillCount')}</Text>
      </View>
      <PageSearchBar
        value={text}
        onChangeText={hub.type}
        found={searching || error ? undefined : results?.length}
        onSubmit={hub.submit}
        placeholder={t('skills.searchPlaceholder')}
        autoCapitalize="none"
        autoCorrect={false}
        testID="skill-hub-search"
      />
      <Section title={title}>
        {entries.length > 0 ? (
          <>
            <CatalogueGrid>
              {entries.map((entry) => (
                <SkillHubRow
                  key={entry.slug}
                  entry={entry}
                  onInstall={() => hub.install(entry)}
                  installing={hub.isInstalling(entry)}
                />
              ))}
            </CatalogueGrid>
            {searching && <ActivityIndicator size="small" />}
          </>
        ) : searching || hub.loading ? (
          <CenteredNotice testID="load-waiting" />
        ) : error ? (
          <LoadErrorState variant="banner" error={error} onRetry={results ? hub.submit : hub.reload} />
        ) : (
          <CenteredNotice
            icon="search-outline"
            title={t(results ? 'skills.noSearchResults' : 'skills.noSkills')}
          />
        )}
      </Section>
    </View>
  );
}

type SkillHubRowProps = { entry: HubSkill; onInstall: () => void; installing: boolean };

function SkillHubRow({ entry, onInstall, installing }: SkillHubRowProps) {
  const { colors } = useUnistyles().theme;
  const { slug, name, description, stats, installed, updateAvailable } = entry;
  const downloads = stats?.downloads ?? 0;
  const label = t(installed ? 'skills.updateSkill' : 'skills.install');
  return (
    <CatalogueRow
      icon={<SkillTile id={slug} />}
      name={name}
      badges={
        downloads > 0 && (
          <View style={styles.downloads}>
            <Icon name="download-outline" size={12} color={colors.textSecondary} />
            <Text style={styles.caption}>{formatDownloads(downloads)}</Text>
          </View>
        )
      }
      text={description}
      end={
        installed && !updateAvailable ? (
          <PillBadge label={t('skills.installed')} />
        ) : (
          <Button
            label={label}
            accessibilityLabel={t('common.labelled', { label, value: name })}
            size="compact"
            loading={installing}
            onPress={onInstall}
            testID={`hub-install-${slug}`}
          />
        )
      }
      testID={`hub-skill-${slug}`}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  hub: {
    gap: ui.space[3],
    marginTop: ui.space[2],
    paddingTop: ui.space[5],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  downloads: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  heading: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  name: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
