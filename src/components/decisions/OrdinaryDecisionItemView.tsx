/** One question of an agent, with its options, a field for an answer of the user's own and one for a note. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { toggleOption, type UserQuestionDraft, type UserQuestionItem } from '@/attention/userQuestion';
import { TextField } from '@/components/ui/FormField';
import { ChoiceGroup } from '@/components/ui/request/ChoiceGroup';
import { ChoiceRow } from '@/components/ui/request/ChoiceRow';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { RequestHeading } from '@/components/ui/request/RequestHeading';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';

type OrdinaryDecisionItemViewProps = {
  item: UserQuestionItem;
  draft: UserQuestionDraft;
  busy: boolean;
  /** @param byOption an option was pressed, rather than something typed */
  onChange: (draft: UserQuestionDraft, byOption: boolean) => void;
};

export function OrdinaryDecisionItemView({ item, draft, busy, onChange }: OrdinaryDecisionItemViewProps) {
  const { id, header, question, multiSelect, options, recommended } = item;
  const writeOther = (other: string) => {
    const replacesChoice = !multiSelect && other !== '';
    onChange({ ...draft, other, selected: replacesChoice ? [] : draft.selected }, false);
  };
  // A screen reader says nothing of the question above when a field takes the focus.
  const about = (field: 'i18nSession.otherAnswer' | 'i18nSession.note') =>
    t('common.withNote', { text: t(field), note: revealHidden(question) });
  return (
    <View style={dockStyles.body} testID={`question-${id}`}>
      <RequestHeading icon="help-circle-outline" busy={busy}>
        <Text style={styles.kind}>{t('i18nSession.decisionKind', { multiple: multiSelect })}</Text>
        {header !== '' && <Text style={styles.kind}>{revealHidden(header)}</Text>}
        <Text style={[dockStyles.title, ui.type.label]}>{revealHidden(question)}</Text>
      </RequestHeading>
      <ChoiceGroup question={question} multiSelect={multiSelect}>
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
            labelStyle={ui.type.label}
          />
        ))}
      </ChoiceGroup>
      <TextField
        value={draft.other}
        onChangeText={writeOther}
        placeholder={t('i18nSession.otherAnswer')}
        accessibilityLabel={about('i18nSession.otherAnswer')}
        editable={!busy}
        containerStyle={styles.field}
        testID={`question-other-${id}`}
      />
      <TextField
        value={draft.note}
        onChangeText={(note) => onChange({ ...draft, note }, false)}
        placeholder={t('i18nSession.note')}
        accessibilityLabel={about('i18nSession.note')}
        editable={!busy}
        containerStyle={styles.field}
        testID={`question-note-${id}`}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  kind: { ...ui.type.caption, color: theme.colors.textSecondary },
  field: { backgroundColor: theme.colors.surface },
}));
