import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { LIST_ROLE, SuggestionRow, useSelectedRowInView } from './FloatingSuggestions';
import {
  groupSlashEntries,
  SLASH_GROUP_COMMANDS,
  SLASH_GROUP_SKILLS,
  type SlashEntry,
} from './slashCommands';
import { suggestionId } from './suggestionList';

const MAX_HEIGHT = 300;

/** The menu that a "/" at the start of a message opens. */
export function SlashCommandMenu({
  listId,
  entries,
  selectedIndex,
  onSelect,
  maxHeight = MAX_HEIGHT,
}: {
  listId?: string;
  entries: readonly SlashEntry[];
  selectedIndex: number;
  /** Called with the entry's index in `entries`. */
  onSelect: (index: number) => void;
  maxHeight?: number;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const list = useSelectedRowInView(selectedIndex, ui.control.default);
  if (entries.length === 0) return null;
  return (
    <View style={styles.card} testID="slash-command-menu">
      <ScrollView
        ref={list}
        keyboardShouldPersistTaps="always"
        style={{ maxHeight: Math.min(MAX_HEIGHT, maxHeight) }}
      >
        <View {...LIST_ROLE} id={listId}>
          {groupSlashEntries(entries).map(({ group, items }) => (
            <View key={group} role="group" aria-label={groupLabel(group)}>
              <Text aria-hidden style={styles.header}>
                {groupLabel(group)}
              </Text>
              {items.map(({ entry, index }) => (
                <SuggestionRow
                  key={entry.key}
                  id={suggestionId(listId, index)}
                  selected={index === selectedIndex}
                  height={ui.control.default}
                  onPress={() => onSelect(index)}
                  testID={`slash-command-${entry.key}`}
                >
                  <View style={styles.icon}>
                    <Icon name={entry.icon ?? 'chevron-forward'} size={16} color={textSecondary} />
                  </View>
                  <Text numberOfLines={1} style={styles.title}>
                    {entry.title || `/${entry.command}`}
                  </Text>
                  {!!entry.description && (
                    <Text numberOfLines={1} style={styles.description}>
                      {entry.description}
                    </Text>
                  )}
                </SuggestionRow>
              ))}
            </View>
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

function groupLabel(group: string): string {
  if (group === SLASH_GROUP_COMMANDS) return t('i18nFinal.commands');
  return group === SLASH_GROUP_SKILLS ? t('i18nMerge.skills') : group;
}

const styles = StyleSheet.create((theme) => ({
  card: {
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surfaceHighest,
    boxShadow: '0 10px 24px rgba(0,0,0,0.18)',
  },
  header: {
    ...ui.type.caption,
    ...semiBoldText(),
    paddingHorizontal: ui.space[3],
    paddingTop: ui.space[2],
    paddingBottom: ui.space[1],
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: theme.colors.textSecondary,
  },
  icon: { width: ui.space[5], alignItems: 'center' },
  title: {
    ...ui.type.bodySmall,
    ...semiBoldText(),
    flexShrink: 0,
    maxWidth: '70%',
    color: theme.colors.text,
  },
  description: { ...ui.type.caption, flex: 1, color: theme.colors.textSecondary },
}));
