/** A card that has one page: what it asks, in detail, and the answers. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useStore } from 'zustand';
import { type ConfirmDetails, confirmDetailsFor } from '@/attention/cardDetails';
import { CARD_KINDS, type DecisionCardKind } from '@/attention/cardKinds';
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
import { buildDetails, commandFromInput, pendingCall } from '@/components/tools/permission/permissionDetails';
import { RequestDetails } from '@/components/tools/permission/RequestDetails';
import { Button } from '@/components/ui/Button';
import type { ButtonVariant } from '@/components/ui/buttonLook';
import type { IconName } from '@/components/ui/icons/Icon';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { DetailRows } from '@/components/ui/request/DetailRows';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { RequestHeading } from '@/components/ui/request/RequestHeading';
import { Text } from '@/components/ui/Text';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';
import { DecisionAttachmentList } from './DecisionAttachmentList';
import { DecisionWorkItemTag } from './DecisionWorkItemTag';
import { RemoteAssistEntry } from './RemoteAssistEntry';
import { SourceLine } from './SourceLine';
import { SecretPromptCard } from './secret/SecretPromptCard';

export type AnswerCard = (card: DecisionCard, answer: CardAnswer) => void;

export type DecisionBodyProps = { card: DecisionCard; busy: boolean; onAnswer: AnswerCard };

/** What each kind of card shows. */
const BODIES: Readonly<Record<DecisionCardKind, (props: DecisionBodyProps) => ReactNode>> = {
  permission: ChoiceBody,
  question: ChoiceBody,
  confirm: ConfirmBody,
  handoff: HandoffBody,
  secret: SecretBody,
  suggestion: ChoiceBody,
  unknown: ChoiceBody,
};

export function DecisionBody(props: DecisionBodyProps) {
  const Body = BODIES[props.card.kind];
  return <Body {...props} />;
}

function HandoffBody(props: DecisionBodyProps) {
  return (
    <View style={dockStyles.body}>
      <SourceLine card={props.card} />
      <RemoteAssistEntry {...props} />
    </View>
  );
}

function SecretBody({ card }: DecisionBodyProps) {
  const prompts = useStore(secretPromptStore, (state) => state.prompts);
  const prompt = secretRequestFor(card, prompts);
  if (prompt) return <SecretPromptCard prompt={prompt} />;
  return <Text style={dockStyles.hint}>{decisionTitleFor(card)}</Text>;
}

function ConfirmBody(props: DecisionBodyProps) {
  const { card } = props;
  const details = confirmDetailsFor(card);
  const answers: Answer[] = [
    { id: CARD_KINDS.confirm.refusal, label: t('common.cancel'), variant: 'secondary' },
    { id: 'confirm', label: t('settingsScheduledTasks.confirm'), variant: 'primary' },
  ];
  return (
    <AskingBody {...props} icon="checkmark-circle-outline" rows={confirmRows(details)} answers={answers} />
  );
}

function confirmRows({ categoryLabel, highRisk, rows }: ConfirmDetails): DetailRow[] {
  if (!categoryLabel) return rows;
  const value = highRisk ? t('i18nWobba.highRisk', { category: categoryLabel }) : categoryLabel;
  return [{ label: t('wobbaUi.type'), value }, ...rows];
}

/** Its answers are the options that the card names. */
function ChoiceBody(props: DecisionBodyProps) {
  const { card } = props;
  const tool = permissionToolOf(card);
  const input = permissionInputOf(card);
  const runsCommand = card.kind === 'permission' && commandFromInput(input) !== null;
  return (
    <AskingBody
      {...props}
      icon={runsCommand ? 'terminal-outline' : 'shield-outline'}
      call={
        tool ? { ...pendingCall(tool, input), permission: { id: card.id, status: 'pending' } } : undefined
      }
      answers={optionsOf(card, tool)}
    />
  );
}

type Answer = { id: string; label: string; variant: ButtonVariant };

/** These options have a secondary button, on any card. */
const REFUSALS: ReadonlySet<string> = new Set(['deny', 'dismiss']);

function optionsOf({ kind, options }: DecisionCard, tool: string | null): Answer[] {
  // Its questions can't be read, or they would have pages of their own.
  if (kind === 'question' && options.length === 0) {
    return [{ id: CARD_KINDS.question.refusal, label: t('wobbaUi.dismiss'), variant: 'secondary' }];
  }
  return options.map(({ id, label }) => ({
    id,
    label: tool ? permissionOptionLabel(id, tool, label) : label,
    variant: REFUSALS.has(id) ? 'secondary' : 'primary',
  }));
}

type AskingBodyProps = DecisionBodyProps & {
  icon: IconName;
  rows?: readonly DetailRow[];
  /** The call of a tool that needs permission. */
  call?: ToolCall;
  answers: readonly Answer[];
};

function AskingBody({ card, busy, onAnswer, icon, rows = [], call, answers }: AskingBodyProps) {
  const title = revealHidden(decisionTitleFor(card));
  return (
    <View style={dockStyles.body} testID={`decision-${card.id}`}>
      <RequestHeading icon={icon}>
        <View style={dockStyles.titleLine}>
          <Text style={dockStyles.title}>{title}</Text>
          <DecisionWorkItemTag card={card} />
        </View>
        <SourceLine card={card} />
      </RequestHeading>
      <DetailRows rows={rows} />
      <DecisionAttachmentList card={card} />
      {call && (
        <RequestDetails
          tool={call}
          rows={permissionDetailRows(call.name, call.input, buildDetails(call.name, call.input, null))}
        />
      )}
      {answers.length === 0 && <Text style={dockStyles.hint}>{t('wobbaUi.notAvailableYet')}</Text>}
      {/* The machine may change a card that still waits. */}
      <AnswerRow unasked={JSON.stringify([card.id, title, rows, call?.input, answers])}>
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
