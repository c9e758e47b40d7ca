/** One question of an agent, with its options, a field for an answer of the user's own and one for a note. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { toggleOption, type UserQuestionDraft, type UserQuestionItem } from '@/attention/userQuestion';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { TextField } from '@/components/ui/FormField';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ChoiceRow } from './ChoiceRow';

type OrdinaryDecisionItemViewProps = {
  item: UserQuestionItem;
  draft: UserQuestionDraft;
  busy: boolean;
  /** @param byOption an option was pressed, rather than something typed */
  onChange: (draft: UserQuestionDraft, byOption: boolean) => void;
};

export function OrdinaryDecisionItemView({ item, draft, busy, onChange }: OrdinaryDecisionItemViewProps) {
  const { theme } = useUnistyles();
  const { id, header, question, multiSelect, options, recommended } = item;
  const writeOther = (other: string) => {
    const replacesChoice = !multiSelect && other !== '';
    onChange({ ...draft, other, selected: replacesChoice ? [] : draft.selected }, false);
  };
  return (
    <View style={styles.question} testID={`question-${id}`}>
      <View style={styles.header}>
        <View style={styles.badge}>
          <Icon name="help-circle-outline" size={18} color={theme.colors.text} />
        </View>
        <View style={styles.words}>
          <Text style={styles.kind}>{t('i18nSession.decisionKind', { multiple: multiSelect })}</Text>
          {header !== '' && <Text style={styles.kind}>{header}</Text>}
          <Text style={styles.title}>{question}</Text>
        </View>
        {busy && <ActivityIndicator size="small" />}
      </View>
      <View role={multiSelect ? 'group' : 'radiogroup'} aria-label={question} style={styles.options}>
        {options.map(({ label, description }, index) => (
          <ChoiceRow
            key={label}
            role={multiSelect ? 'checkbox' : 'radio'}
            label={label}
            remark={label === recommended ? t('i18nSession.recommended') : undefined}
            detail={description}
            checked={draft.selected.includes(label)}
            locked={busy}
            onPress={() => onChange(toggleOption(item, draft, label), true)}
            testID={`question-option-${id}-${index}`}
          />
        ))}
      </View>
      <TextField
        value={draft.other}
        onChangeText={writeOther}
        placeholder={t('i18nSession.otherAnswer')}
        accessibilityLabel={t('i18nSession.otherAnswer')}
        editable={!busy}
        containerStyle={styles.field}
        testID={`question-other-${id}`}
      />
      <TextField
        value={draft.note}
        onChangeText={(note) => onChange({ ...draft, note }, false)}
        placeholder={t('i18nSession.note')}
        accessibilityLabel={t('i18nSession.note')}
        editable={!busy}
        containerStyle={styles.field}
        testID={`question-note-${id}`}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  question: { gap: ui.space[3] },
  header: { flexDirection: 'row', gap: ui.space[3] },
  badge: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceRipple,
  },
  words: { flex: 1, minWidth: 0, gap: ui.space[1] },
  kind: { ...ui.type.caption, color: theme.colors.textSecondary },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  options: { gap: ui.space[2] },
  field: { backgroundColor: theme.colors.surface },
}));
