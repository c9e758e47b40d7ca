/** The rows above the composer: the agent's suggestions for the next message, and the skills that are sent with it. */
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { touchGap } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useIsLowWindow } from '@/hooks/useDeviceClass';
import type { ActivatedSkill } from '@/sync/submissions/outboxMessage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function PromptSuggestionChips({
  prompts,
  onChoose,
}: {
  prompts: readonly string[];
  onChoose: (prompt: string) => void;
}) {
  return (
    <ChipRow>
      {[...new Set(prompts)].map((prompt) => (
        <PlainPressable
          key={prompt}
          feedback="fill"
          onPress={() => onChoose(prompt)}
          style={styles.chip}
          testID="prompt-suggestion"
        >
          <Text numberOfLines={1} style={styles.words}>
            {prompt}
          </Text>
        </PlainPressable>
      ))}
    </ChipRow>
  );
}

/** The skills that are sent with the next message. A press removes one. */
export function ActiveSkillChips({
  skills,
  onRemove,
}: {
  skills: readonly ActivatedSkill[];
  onRemove: (skillId: string) => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <ChipRow>
      {skills.map(({ id, name }) => (
        <PlainPressable
          key={id}
          accessibilityLabel={t('i18nSession.removeSkill', { name })}
          feedback="fill"
          onPress={() => onRemove(id)}
          style={styles.chip}
          testID={`active-skill-${id}`}
        >
          <Icon name="extension-puzzle-outline" size={14} color={textSecondary} />
          <Text numberOfLines={1} style={styles.words}>
            {name}
          </Text>
          <Icon name="close" size={13} color={textSecondary} />
        </PlainPressable>
      ))}
    </ChipRow>
  );
}

function ChipRow({ children }: { children: readonly ReactNode[] }) {
  const isLow = useIsLowWindow();
  if (children.length === 0) return null;
  if (!isLow) return <View style={[contentColumnStyle('reading'), styles.row]}>{children}</View>;
  // In a low window, several lines would leave no room for the conversation.
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      style={[contentColumnStyle('reading'), styles.line]}
      contentContainerStyle={[styles.row, styles.unwrapped]}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: ui.space[2],
    rowGap: touchGap(ui.control.compact, ui.space[2]),
    paddingHorizontal: ui.space[4],
    paddingVertical: touchGap(ui.control.compact, ui.space[2]) / 2,
  },
  unwrapped: { flexWrap: 'nowrap' },
  line: { flexGrow: 0, flexShrink: 0 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '100%',
    height: ui.control.compact,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.composerBackground,
  },
  words: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
}));
