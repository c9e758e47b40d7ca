/** A step that an agent asks the user to do, mostly on a page in the desktop's browser pane. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { handoffButtonsFor, handoffDetailsFor } from '@/attention/cardDetails';
import { CARD_KINDS } from '@/attention/cardKinds';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { Button } from '@/components/ui/Button';
import { linkTextStyles } from '@/components/ui/linkText';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { LongText } from '@/components/ui/request/DetailRows';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';
import { revealHidden } from '@/utils/revealHidden';
import type { DecisionBodyProps } from './DecisionBody';
import { codePromptFor, runHandoffTakeover } from './handoffTakeover';
import { SecretPromptCard } from './secret/SecretPromptCard';

export function RemoteAssistEntry({ card, busy, onAnswer }: DecisionBodyProps) {
  const prompts = useStore(secretPromptStore, (state) => state.prompts);
  const [hint, setHint] = useState<string | null>(null);
  const [opening, setOpening] = useState(false);
  const details = handoffDetailsFor(card);
  if (!details) return null;

  const buttons = handoffButtonsFor(details);
  const codePrompt = codePromptFor(card, details, prompts);
  const answer = (choiceId: string) => onAnswer(card, { choiceIds: [choiceId], note: null });
  const takeOver = async () => {
    setOpening(true);
    setHint(null);
    setHint(await runHandoffTakeover(card, details).catch(failureText));
    setOpening(false);
  };

  return (
    <View style={dockStyles.body} testID={`handoff-${card.id}`}>
      <View style={styles.words}>
        <Text style={dockStyles.title}>{revealHidden(details.what)}</Text>
        {!!details.reason && <LongText text={details.reason} style={dockStyles.hint} />}
      </View>
      {codePrompt && <SecretPromptCard prompt={codePrompt} inline />}
      {hint !== null && <Text style={dockStyles.hint}>{hint}</Text>}
      <View style={styles.actions}>
        <PlainPressable
          role="link"
          disabled={busy}
          onPress={() => answer(CARD_KINDS.handoff.refusal)}
          style={[styles.linkArea, styles.apart]}
          testID="handoff-decline"
        >
          <Text style={styles.quietLink}>{t('wobbaUi.cannot')}</Text>
        </PlainPressable>
        {buttons.takeover && (
          <PlainPressable
            role="link"
            disabled={busy || opening}
            onPress={() => void takeOver()}
            style={styles.linkArea}
            testID="handoff-takeover"
          >
            <Text style={[styles.link, linkTextStyles.link]}>
              {t(opening ? 'wobbaUi.opening' : 'wobbaUi.openRemote')}
            </Text>
          </PlainPressable>
        )}
        {buttons.done && (
          <Button
            label={t('wobbaUi.done')}
            size="compact"
            disabled={busy}
            onPress={() => answer('done')}
            testID="handoff-done"
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  words: { gap: ui.space[1] },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: ui.space[4],
  },
  linkArea: { minHeight: ui.control.input, justifyContent: 'center' },
  apart: { marginRight: 'auto' },
  quietLink: { ...ui.type.secondary, textDecorationLine: 'underline', color: theme.colors.textSecondary },
  link: ui.type.secondary,
}));
