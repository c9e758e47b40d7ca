import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { InlineChoiceDraft } from '@/attention/inlineChoice';
import type { UserQuestionItem } from '@/attention/userQuestion';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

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
            icon={MARKS[role][checked ? 'on' : 'off']}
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
          busy={false}
          onPress={onOther}
          testID={`inline-choice-other-${id}`}
          detailTestID={`inline-choice-other-text-${id}`}
        />
      )}
    </View>
  );
}

const MARKS = {
  checkbox: { on: 'checkbox', off: 'square-outline' },
  radio: { on: 'radio-button-on', off: 'radio-button-off' },
} as const;

type ChoiceRowProps = {
  role: 'checkbox' | 'radio';
  icon: IconName;
  label: string;
  detail: string;
  checked: boolean;
  locked: boolean;
  busy: boolean;
  onPress: () => void;
  testID: string;
  detailTestID?: string;
};

function ChoiceRow(props: ChoiceRowProps) {
  const { role, icon, label, detail, checked, locked, busy, onPress, testID, detailTestID } = props;
  const { theme } = useUnistyles();
  return (
    <PlainPressable
      role={role}
      aria-checked={checked}
      disabled={locked}
      onPress={onPress}
      testID={testID}
      feedback="fill"
      style={[styles.row, checked && styles.filled, checked && styles.checked]}
    >
      <Icon name={icon} size={ui.space[5]} color={checked ? theme.colors.text : theme.colors.textSecondary} />
      <View style={styles.words}>
        <Text style={checked ? styles.title : styles.label}>{label}</Text>
        {detail !== '' && (
          <Text style={styles.detail} testID={detailTestID}>
            {detail}
          </Text>
        )}
      </View>
      {busy && <ActivityIndicator size="small" />}
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  question: { gap: ui.space[2] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  label: { ...ui.type.body, color: theme.colors.text },
  detail: { ...ui.type.secondary, color: theme.colors.textSecondary },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: ui.control.input,
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: 1,
    borderColor: theme.colors.divider,
  },
  filled: { backgroundColor: theme.colors.surfacePressed },
  // The answer stays at full strength when the question is locked.
  checked: { opacity: 1, borderColor: theme.colors.text },
  words: { flex: 1 },
}));
