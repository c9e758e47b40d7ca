import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { decideProposal } from '@/sync/personas/memory/memoryClient';
import { type MemoryProposal, proposalKindLabel } from '@/sync/personas/memory/memoryRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';

export type ProposalCardProps = {
  proposal: MemoryProposal;
  machineId: string;
  projectDir: string | undefined;
  onDecided: () => Promise<void>;
  /** Set by the surrounding group. */
  showDivider?: boolean;
};

/** A change to its memory that a persona suggests. */
export function ProposalCard({ proposal, machineId, projectDir, onDecided, showDivider }: ProposalCardProps) {
  const [failed, setFailed] = useState(false);
  const { run, busy, isBusy } = useAction();
  const decide = (decision: 'accept' | 'reject') => {
    setFailed(false);
    void run(() => decideProposal(machineId, proposal, decision, projectDir), {
      row: decision,
      onDone: onDecided,
      onFailure: () => {
        setFailed(true);
        // The proposal may have been decided elsewhere.
        void onDecided();
      },
    });
  };
  return (
    <View style={[styles.card, showDivider && styles.divided]} testID="memory-proposal">
      <Text style={styles.kind}>{proposalKindLabel(proposal.kind)}</Text>
      <Text style={styles.action}>{revealHidden(proposal.action)}</Text>
      {!!proposal.evidence && (
        <Text numberOfLines={3} style={styles.evidence}>
          {`${t('i18nWobba.evidencePrefix')}${revealHidden(proposal.evidence)}`}
        </Text>
      )}
      {failed && <FailureText>{t('i18nWobba.tryAgain')}</FailureText>}
      <View style={styles.buttons}>
        <Button
          variant="secondary"
          size="compact"
          label={t('i18nWobba.noThanks')}
          disabled={busy}
          loading={isBusy('reject')}
          onPress={() => decide('reject')}
          testID="proposal-reject"
        />
        <Button
          size="compact"
          label={t('i18nWobba.adopt')}
          disabled={busy}
          loading={isBusy('accept')}
          onPress={() => decide('accept')}
          testID="proposal-accept"
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[1], padding: ui.space[4] },
  // Without a divider, the buttons would seem to belong to the next card.
  divided: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: theme.colors.divider },
  kind: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
  action: { ...ui.type.body, color: theme.colors.text },
  evidence: { ...ui.type.caption, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2], marginTop: ui.space[2] },
}));
