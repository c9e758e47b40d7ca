/** A card that has one page: what it asks, in detail, and the answers. */
import { View } from 'react-native';
import { useStore } from 'zustand';
import { confirmDetailsFor, confirmVerbOf } from '@/attention/cardDetails';
import {
  type DetailRow,
  decisionTitleFor,
  permissionDetailRows,
  permissionInputOf,
  permissionOptionLabel,
  permissionToolOf,
} from '@/attention/cardTitles';
import type { CardAnswer, DecisionCard } from '@/attention/decisionCard';
import { secretRequestFor } from '@/attention/secretPrompt';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { buildDetails, commandFromInput } from '@/components/tools/permission/permissionDetails';
import { Button } from '@/components/ui/Button';
import type { ButtonVariant } from '@/components/ui/buttonLook';
import type { IconName } from '@/components/ui/icons/Icon';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { DetailRows } from '@/components/ui/request/DetailRows';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { RequestHeading } from '@/components/ui/request/RequestHeading';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';
import { DecisionAttachmentList } from './DecisionAttachmentList';
import { DecisionWorkItemTag } from './DecisionWorkItemTag';
import { RemoteAssistEntry } from './RemoteAssistEntry';
import { SourceLine } from './SourceLine';
import { SecretPromptCard } from './secret/SecretPromptCard';

export type AnswerCard = (card: DecisionCard, answer: CardAnswer) => void;

export type DecisionBodyProps = { card: DecisionCard; busy: boolean; onAnswer: AnswerCard };

export function DecisionBody(props: DecisionBodyProps) {
  const { card } = props;
  switch (card.kind) {
    case 'secret':
      return <SecretBody card={card} />;
    case 'handoff':
      return (
        <View style={dockStyles.body}>
          <SourceLine card={card} />
          <RemoteAssistEntry {...props} />
        </View>
      );
    default:
      return <ChoiceBody {...props} />;
  }
}

function SecretBody({ card }: { card: DecisionCard }) {
  const prompts = useStore(secretPromptStore, (state) => state.prompts);
  const prompt = secretRequestFor(card, prompts);
  if (prompt) return <SecretPromptCard prompt={prompt} />;
  return <Text style={dockStyles.hint}>{decisionTitleFor(card)}</Text>;
}

function ChoiceBody({ card, busy, onAnswer }: DecisionBodyProps) {
  const title = revealHidden(decisionTitleFor(card));
  const confirmRows = confirmRowsOf(card);
  const permissionRows = permissionRowsOf(card);
  const answers = answersTo(card);
  return (
    <View style={dockStyles.body} testID={`decision-${card.id}`}>
      <RequestHeading icon={iconOf(card)}>
        <View style={dockStyles.titleLine}>
          <Text style={dockStyles.title}>{title}</Text>
          <DecisionWorkItemTag card={card} />
        </View>
        <SourceLine card={card} />
      </RequestHeading>
      <DetailRows rows={confirmRows} />
      <DecisionAttachmentList card={card} />
      <DetailRows rows={permissionRows} />
      {answers.length === 0 && <Text style={dockStyles.hint}>{t('wobbaUi.notAvailableYet')}</Text>}
      {/* The machine may change a card that still waits. */}
      <AnswerRow of={JSON.stringify([card.id, title, confirmRows, permissionRows, answers])}>
        {answers.map(({ id, label, variant }) => (
          <Button
            key={id}
            label={revealHidden(label)}
            variant={variant}
            size="compact"
            disabled={busy}
            onPress={() => onAnswer(card, { choiceIds: [id], note: null })}
            testID={`decision-answer-${id}`}
          />
        ))}
      </AnswerRow>
    </View>
  );
}

function iconOf(card: DecisionCard): IconName {
  if (card.kind === 'confirm') {
    return confirmDetailsFor(card).highRisk ? 'warning-outline' : 'checkmark-circle-outline';
  }
  const runsCommand = card.kind === 'permission' && commandFromInput(permissionInputOf(card)) !== null;
  return runsCommand ? 'terminal-outline' : 'shield-outline';
}

function confirmRowsOf(card: DecisionCard): DetailRow[] {
  if (card.kind !== 'confirm') return [];
  const { categoryLabel, highRisk, rows } = confirmDetailsFor(card);
  if (!categoryLabel) return rows;
  const value = highRisk ? t('i18nWobba.highRisk', { category: categoryLabel }) : categoryLabel;
  return [{ label: t('wobbaUi.type'), value }, ...rows];
}

function permissionRowsOf(card: DecisionCard): DetailRow[] {
  const tool = permissionToolOf(card);
  const input = permissionInputOf(card);
  return tool ? permissionDetailRows(tool, input, buildDetails(tool, input, null)) : [];
}

/** Answers with a secondary button: refusals, and those that allow more than was requested. */
const LESSER_ANSWERS: ReadonlySet<string> = new Set(['deny', 'dismiss', 'allow_tool']);

function answersTo(card: DecisionCard): { id: string; label: string; variant: ButtonVariant }[] {
  if (card.kind === 'confirm') {
    return [
      { id: 'reject', label: t('common.cancel'), variant: 'secondary' },
      {
        id: 'confirm',
        label: confirmVerbOf(card) ?? t('settingsScheduledTasks.confirm'),
        variant: confirmDetailsFor(card).highRisk ? 'destructive' : 'primary',
      },
    ];
  }
  // Its questions can't be read, or they would have pages of their own.
  if (card.kind === 'question' && card.options.length === 0) {
    return [{ id: 'dismiss', label: t('wobbaUi.dismiss'), variant: 'secondary' }];
  }
  const tool = permissionToolOf(card);
  return card.options.map(({ id, label }) => ({
    id,
    label: tool ? permissionOptionLabel(id, tool, label) : label,
    variant: LESSER_ANSWERS.has(id) ? 'secondary' : 'primary',
  }));
}
