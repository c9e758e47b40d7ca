/*
 * Shows what a prepared prompt is for, beside a button that discards it, whenever the draft passed
 * in still holds a prompt remembered for the composer's session. The lookup and the removal work
 * on the same draft text, so a press writes back what withoutPrompt leaves of it. Nothing is
 * stored here: the note comes and goes with the draft.
 */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SessionComposer } from '@/components/drafts/composerStore';
import { preparedPromptIn, withoutPrompt } from '@/components/drafts/preparedPrompt';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** Explains the purpose of a prompt that the app has written into the composer, which shows only a few lines of it. */
export function PreparedPromptNote({ composer, draft }: { composer: SessionComposer; draft: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  // The draft is part of the lookup, so the note follows what the composer holds now. In
  // addToDraft a prompt is remembered only if it comes with a purpose; one added without a purpose
  // brings up no note of its own.
  const prompt = preparedPromptIn(composer.sessionId, draft);
  if (!prompt) return null;
  return (
    <View style={[contentColumnStyle('reading'), styles.row]} testID="prepared-prompt">
      <Icon name="document-text-outline" size={16} color={textSecondary} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.purpose}>
          {prompt.purpose}
        </Text>
        <Text style={styles.hint}>{t('i18nSession.startsOnceSent')}</Text>
      </View>
      <IconButton
        icon="close"
        label={t('common.labelled', { label: t('common.discard'), value: prompt.purpose })}
        size={16}
        color={textSecondary}
        onPress={() => composer.write(withoutPrompt(draft, prompt.text))}
        testID="prepared-prompt-discard"
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[1],
  },
  words: { flex: 1, minWidth: 0 },
  purpose: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  hint: { ...ui.type.label, color: theme.colors.textSecondary },
}));
