import type { InlineChoiceDraft } from '@/attention/inlineChoice';
import type { UserQuestionItem } from '@/attention/userQuestion';
import { ChoiceRow } from '@/components/ui/request/ChoiceRow';
import { QuestionBlock } from '@/components/ui/request/QuestionBlock';
import { t } from '@/text';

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
  question: { id, header, question, multiSelect, options },
  draft,
  settled,
  locked,
  busy,
  onOption,
  onOther,
}: InlineChoiceQuestionProps) {
  const role = multiSelect ? 'checkbox' : 'radio';
  return (
    <QuestionBlock
      header={header}
      question={question}
      multiSelect={multiSelect}
      sendsAtOnce
      testID={`inline-choice-question-${id}`}
      titleTestID={`inline-choice-title-${id}`}
      modeTestID={`inline-choice-mode-${id}`}
    >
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
    </QuestionBlock>
  );
}
