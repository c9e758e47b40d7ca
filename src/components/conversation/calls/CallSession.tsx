/**
 * A voice call with a persona that has ended: its record replaces the transcript, and a link back replaces the
 * composer.
 */
import { router } from 'expo-router';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { CallSessionView } from '@/sync/personas/texts/callTexts';
import { wobbaMainHref } from '@/sync/personas/wobbaRoutes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const CARD_MAX_WIDTH = 640;

export function CallSessionRecord({ view }: { view: CallSessionView }) {
  const { duration, sections, noTranscriptNote } = view;
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <View style={styles.card} testID="call-session-record">
        <View style={styles.header}>
          <Icon name="call" size={18} color={textSecondary} />
          <Text role="heading" style={styles.title}>
            {duration ? t('i18nWobba.callDuration', { duration }) : t('i18nWobba.call')}
          </Text>
        </View>
        {sections.length === 0 && <Text style={styles.quiet}>{t('i18nWobba.noCallDecisions')}</Text>}
        {sections.map(({ title, items }) => (
          <View key={title} style={styles.section}>
            <Text style={styles.sectionTitle}>{title}</Text>
            {items.map((item) => (
              <View key={item} style={styles.item}>
                <Text style={styles.itemText}>•</Text>
                <Text selectable style={[styles.itemText, styles.words]}>
                  {item}
                </Text>
              </View>
            ))}
          </View>
        ))}
        {noTranscriptNote && <Text style={styles.note}>{noTranscriptNote}</Text>}
      </View>
    </ScrollView>
  );
}

export function CallSessionReadOnlyBar({ view, wobbaName }: { view: CallSessionView; wobbaName: string }) {
  return (
    <View style={[contentColumnStyle(), styles.bar]} testID="call-read-only">
      <Text style={styles.barText}>{t('i18nWobba.callReadOnly')}</Text>
      <PlainPressable role="link" hitSlop={8} onPress={() => router.push(wobbaMainHref(view.mainThreadId))}>
        <Text style={styles.link}>{t('i18nWobba.backToConversation', { name: wobbaName })}</Text>
      </PlainPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flexGrow: 1, justifyContent: 'center', alignItems: 'center', padding: ui.space[4] },
  card: {
    width: '100%',
    maxWidth: CARD_MAX_WIDTH,
    gap: ui.space[4],
    padding: ui.space[5],
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.chat.panel,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  title: { ...ui.type.title, ...semiBoldText(), flex: 1, color: theme.colors.text },
  quiet: { ...ui.type.body, color: theme.colors.textSecondary },
  section: { gap: ui.space[1] },
  sectionTitle: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  item: { flexDirection: 'row', gap: ui.space[2] },
  itemText: { ...ui.type.body, color: theme.colors.text },
  words: { flex: 1 },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  bar: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    columnGap: ui.space[3],
    rowGap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingTop: ui.space[2],
    paddingBottom: ui.space[4],
  },
  barText: { ...ui.type.label, color: theme.colors.textSecondary },
  link: { ...ui.type.label, ...semiBoldText(), color: theme.colors.ink.accent.base },
}));
