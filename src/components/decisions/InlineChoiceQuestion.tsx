import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { InlineChoiceDraft } from '@/attention/inlineChoice';
import type { UserQuestionItem } from '@/attention/userQuestion';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ChoiceRow } from './ChoiceRow';

type InlineChoiceQuestionProps = {
  question: UserQuestionItem;
  draft: InlineChoiceDraft;
  settled: boolean;
  locked: boolean;
  /** The picked option is on its way. */
  busy: boolean;
  onOption: (label: string) => void;
  onOther: () => void;
};

export function InlineChoiceQuestion({
  question: { id, question, multiSelect, options },
  draft,
  settled,
  locked,
  busy,
  onOption,
  onOther,
}: InlineChoiceQuestionProps) {
  const role = multiSelect ? 'checkbox' : 'radio';
  return (
    <View
      role={multiSelect ? 'group' : 'radiogroup'}
      aria-label={question}
      style={styles.question}
      testID={`inline-choice-question-${id}`}
    >
      <View>
        <Text style={styles.title} testID={`inline-choice-title-${id}`}>
          {question}
        </Text>
        <Text style={styles.detail} testID={`inline-choice-mode-${id}`}>
          {t(multiSelect ? 'i18nWobba.inlineChoiceMulti' : 'i18nWobba.inlineChoiceSingle')}
        </Text>
      </View>
      {options.map(({ label, description }, index) => {
        const checked = draft.selected.includes(label);
        return (
          <ChoiceRow
            key={label}
            role={role}
            label={label}
            detail={description}
            checked={checked}
            locked={locked}
            busy={busy && checked}
            onPress={() => onOption(label)}
            testID={`inline-choice-option-${id}-${index}`}
          />
        );
      })}
      {(!settled || draft.otherOpen) && (
        <ChoiceRow
          role={role}
          icon="create-outline"
          label={t('i18nWobba.inlineChoiceOther')}
          detail={draft.otherOpen ? draft.other : ''}
          checked={draft.otherOpen}
          locked={locked}
          onPress={onOther}
          testID={`inline-choice-other-${id}`}
          detailTestID={`inline-choice-other-text-${id}`}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  question: { gap: ui.space[2] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  detail: { ...ui.type.secondary, color: theme.colors.textSecondary },
}));
