import { View } from 'react-native';
import type { InlineChoiceDraft } from '@/attention/inlineChoice';
import type { UserQuestionItem } from '@/attention/userQuestion';
import { ChoiceGroup } from '@/components/ui/request/ChoiceGroup';
import { ChoiceRow } from '@/components/ui/request/ChoiceRow';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';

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
    <View style={dockStyles.body} testID={`inline-choice-question-${id}`}>
      <View>
        <Text style={dockStyles.title} testID={`inline-choice-title-${id}`}>
          {revealHidden(question)}
        </Text>
        <Text style={dockStyles.hint} testID={`inline-choice-mode-${id}`}>
          {t(multiSelect ? 'i18nWobba.inlineChoiceMulti' : 'i18nWobba.inlineChoiceSingle')}
        </Text>
      </View>
      <ChoiceGroup question={question} multiSelect={multiSelect} sendsAtOnce>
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
              labelStyle={checked && semiBoldText()}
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
            labelStyle={draft.otherOpen && semiBoldText()}
          />
        )}
      </ChoiceGroup>
    </View>
  );
}
