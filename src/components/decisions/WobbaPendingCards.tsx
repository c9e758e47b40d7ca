/**
 * What waits for the user in a conversation, or anywhere in a persona: cards, each opened and answered in its place, and
 * the requests of other conversations, which are answered there.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useShallow } from 'zustand/react/shallow';
import { decisionTitleFor } from '@/attention/cardTitles';
import { canExpire, type DecisionCard, isLive } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { answerCard, reconcileCardById, refreshCard, shelveCard } from '@/attention/decisionLoads';
import { awaitingCards, otherMachineLiveCards, primaryActionFor } from '@/attention/decisionViews';
import { pendingRowLabel } from '@/attention/pendingLabels';
import { type CardAction, useCardActionRunner } from '@/attention/useCardActions';
import { useCardMachineSync } from '@/attention/useCardSync';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { useBriefly } from '@/hooks/useBriefly';
import { useNow } from '@/hooks/useNow';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { DecisionPager } from './DecisionPager';
import { quoteCard } from './inlineChoiceComposerStore';
import { NothingPending } from './NothingPending';
import { requestTitle } from './RequestsElsewhere';
import { useDecisionView, useRequestsElsewhere } from './useDecisionViews';

export type WobbaPendingCardsProps = {
  /** The main conversation of a persona, or any conversation. */
  wobbaId: string;
  /** Undefined for the cards of every machine; null while the machine isn't known, which shows none. */
  sourceMachineId?: string | null;
  /** Shows this card alone, opened, and lets the user put it aside. */
  requestId?: string;
  /** Called when the requested card was answered or put aside here. */
  onCompleted?: () => void;
  /** The conversation from whose composer the cards can be answered. */
  quoteSessionId?: string;
  /** Called when a press leads to that composer, or to another conversation. */
  onLeave?: () => void;
  /** Takes less room, for a narrow column. */
  dense?: boolean;
};

const NOTICE_MS = 15_000;

export function WobbaPendingCards({
  wobbaId,
  sourceMachineId,
  requestId,
  onCompleted,
  quoteSessionId,
  onLeave,
  dense = false,
}: WobbaPendingCardsProps) {
  useCardMachineSync(sourceMachineId);
  const waiting = awaitingCards(useDecisionView(wobbaId, sourceMachineId));
  const requested = useRequestedCard(requestId, sourceMachineId);
  const cards = requestId ? requested : waiting;
  const elsewhere = useRequestsElsewhere(requestId ? '' : wobbaId);
  const now = useNow(undefined, cards.some(canExpire));
  useForeignCardCheck(cards, sourceMachineId === undefined);

  const [chosenId, setOpenId] = useState(requestId ?? null);
  const openId = cards.some((card) => card.id === chosenId && isAnswerable(card, now)) ? chosenId : null;
  const { busy, error, run } = useCardActionRunner('i18nWobba.requestHandled');
  const [notice, setNotice] = useBriefly<TextKey>(NOTICE_MS);

  const act = async (card: DecisionCard, what: CardAction, change: () => Promise<void>, done?: TextKey) => {
    setNotice(null);
    if (!(await run(card, what, change))) return;
    if (done) setNotice(done);
    if (card.id === requestId && what !== 'refresh') onCompleted?.();
  };
  const press = (card: DecisionCard) => {
    switch (primaryActionFor(card, now)) {
      case 'refresh':
        return void act(card, 'refresh', () => refreshCard(card), 'i18nWobba.restartedNotice');
      case 'awaiting-expiry':
        return setNotice('i18nWobba.expiringNotice');
      case 'secure-input':
      case 'answer':
        setOpenId(openId === card.id ? null : card.id);
        void reconcileCardById(card);
    }
  };
  const quote = (card: DecisionCard, sessionId: string) => {
    quoteCard(sessionId, card.id);
    onLeave?.();
  };

  return (
    <View style={[styles.list, dense && styles.denseList]} testID="pending-cards">
      {cards.length + elsewhere.length === 0 && <NothingPending machineId={sourceMachineId} dense={dense} />}
      {cards.map((card) => {
        const isOpen = card.id === openId;
        const isRefreshing = busy?.id === card.id && busy.what === 'refresh';
        return (
          <View key={card.id}>
            <PendingRow
              title={decisionTitleFor(card)}
              label={pendingRowLabel(card, now, isRefreshing)}
              isOpen={isOpen}
              dense={dense}
              onPress={() => press(card)}
              testID={`pending-card-${card.id}`}
            />
            {isOpen && (
              <View style={styles.opened}>
                <DecisionPager
                  cards={[card]}
                  busy={busy}
                  onAnswer={(answered, answer) =>
                    void act(answered, 'answer', () => answerCard(answered, answer))
                  }
                  onQuote={quoteSessionId ? (quoted) => quote(quoted, quoteSessionId) : undefined}
                  onLater={
                    requestId
                      ? (shelved) =>
                          void act(shelved, 'later', () => shelveCard(shelved), 'i18nWobba.pendingNotice')
                      : undefined
                  }
                />
              </View>
            )}
          </View>
        );
      })}
      {elsewhere.map((request) => (
        <PendingRow
          key={request.request.id}
          title={requestTitle(request)}
          label={t('i18nWobba.answer')}
          dense={dense}
          onPress={() => {
            onLeave?.();
            openConversation(request.sessionId, { machineId: request.machineId });
          }}
          testID={`pending-request-${request.request.id}`}
        />
      ))}
      <AnswerFailure text={error} testID="pending-cards-error" />
      {notice && (
        <Text role="status" style={dockStyles.hint} testID="pending-cards-notice">
          {t(notice)}
        </Text>
      )}
    </View>
  );
}

function isAnswerable(card: DecisionCard, now: number): boolean {
  const action = primaryActionFor(card, now);
  return action === 'answer' || action === 'secure-input';
}

/** Includes suggestions, which no list shows: their own page is the only place to answer them. */
function useRequestedCard(
  requestId: string | undefined,
  machineId: string | null | undefined,
): readonly DecisionCard[] {
  return useDecisionDockStore(
    useShallow(({ cards }) =>
      cards.filter(
        (card) =>
          card.id === requestId &&
          isLive(card) &&
          (machineId === undefined || card.sourceMachineId === machineId),
      ),
    ),
  );
}

function PendingRow({
  title,
  label,
  isOpen,
  dense,
  onPress,
  testID,
}: {
  title: string;
  label: string;
  /** Absent for a row that leads elsewhere. */
  isOpen?: boolean;
  dense: boolean;
  onPress: () => void;
  testID: string;
}) {
  const { theme } = useUnistyles();
  return (
    <PlainPressable
      aria-expanded={isOpen}
      onPress={onPress}
      feedback="fill"
      style={[styles.row, dense && styles.denseRow]}
      testID={testID}
    >
      <Icon
        name={isOpen ? 'chevron-down' : 'chevron-forward'}
        size={ui.space[4]}
        color={theme.colors.textSecondary}
      />
      <Text numberOfLines={2} style={[styles.title, dense && ui.type.label]}>
        {title}
      </Text>
      <Text style={dockStyles.hint}>{label}</Text>
    </PlainPressable>
  );
}

/** Only the cards of the persona's machine are kept fresh. Those of other machines are read once when they appear. */
function useForeignCardCheck(cards: readonly DecisionCard[], enabled: boolean): void {
  const machineId = useWobbaMachineId();
  const foreign = enabled ? otherMachineLiveCards(cards, machineId).map(keyOf).join() : '';
  useEffect(() => {
    const wanted = new Set(foreign.split(','));
    for (const card of useDecisionDockStore.getState().cards) {
      if (wanted.has(keyOf(card))) void reconcileCardById(card);
    }
  }, [foreign]);
}

const keyOf = ({ sourceMachineId, id }: DecisionCard) => `${sourceMachineId ?? ''}|${id}`;

const styles = StyleSheet.create((theme) => ({
  list: { gap: ui.space[2] },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: ui.control.input,
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  denseList: { gap: 0 },
  // The fill reaches beyond the text, which stays in line with what is around the list.
  denseRow: { minHeight: ui.control.compact, gap: ui.space[2], marginHorizontal: -ui.space[2] },
  title: { ...ui.type.body, flex: 1, minWidth: 0, color: theme.colors.text },
  opened: { paddingTop: ui.space[1], paddingBottom: ui.space[3], paddingLeft: ui.space[4] },
}));
