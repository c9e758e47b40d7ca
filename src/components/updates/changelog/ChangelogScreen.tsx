/** The release notes of the app. */
import { useEffect } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { formatDay } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import {
  type ChangelogEntry,
  getChangelogEntries,
  getLatestVersion,
  setLastViewedVersion,
} from './changelog';

export function ChangelogScreen() {
  const { bottom } = useSafeAreaInsets();
  const entries = getChangelogEntries();

  useEffect(() => {
    const latest = getLatestVersion();
    if (latest > 0) setLastViewedVersion(latest);
  }, []);

  if (entries.length === 0) {
    return (
      <View style={styles.page}>
        <CenteredNotice icon="sparkles-outline" hint={t('changelog.noEntriesAvailable')} />
      </View>
    );
  }
  return (
    <ScrollView
      // Nothing inside can take the focus, and WebKit scrolls by keyboard only what has it.
      tabIndex={0}
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom: bottom + ui.space[10] }]}
      showsVerticalScrollIndicator={false}
    >
      {entries.map((entry) => (
        <Release key={entry.version} {...entry} />
      ))}
    </ScrollView>
  );
}

function Release({ version, date, summary, changes }: ChangelogEntry) {
  return (
    <View style={styles.release}>
      <View>
        <Text accessibilityRole="header" aria-level={2} style={styles.version}>
          {t('changelog.version', { version })}
        </Text>
        <Text style={styles.date}>{formatDay(date, { timeZone: 'UTC' })}</Text>
      </View>
      {!!summary && <Text style={styles.summary}>{summary}</Text>}
      <Surface tone="muted" border style={styles.changes}>
        {changes.map((change) => (
          <View key={change} style={styles.change}>
            <Text aria-hidden style={styles.bullet}>
              •
            </Text>
            <Text selectable style={styles.changeText}>
              {change}
            </Text>
          </View>
        ))}
      </Surface>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  content: {
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    gap: ui.space[8],
    paddingHorizontal: ui.space[4],
    paddingTop: ui.space[4],
  },
  release: { gap: ui.space[3] },
  version: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text },
  date: { ...ui.type.secondary, color: theme.colors.textSecondary },
  summary: { ...ui.type.body, color: theme.colors.textSecondary },
  changes: { gap: ui.space[3] },
  change: { flexDirection: 'row', gap: ui.space[3] },
  bullet: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  changeText: { ...ui.type.body, flex: 1 },
}));
