/** Asks the user whether to send the message of an interface to the agent. */
import { useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { hiddenLines } from '@/components/ui/request/DetailRows';
import { dockStyles } from '@/components/ui/request/dockStyles';
import {
  approvalLabel,
  noteFolded,
  sightIdOf,
  useRequestPart,
  useUnseenLines,
} from '@/components/ui/request/requestSight';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import type { PendingConfirmation } from './frameSession';
import { readableLine } from './submitEnvelope';

const FOLDED_LINES = 6;
const FOLDED_CHARS = 240;

/** The request is what the bar shows of the message. */
export type WordsToConfirm = PendingConfirmation & {
  /** Whether it contains what the user has typed into a hidden field. */
  holdsSecret?: boolean;
};

type ConfirmBarProps = {
  pending: WordsToConfirm;
  canSend?: boolean;
  isSending?: boolean;
  /** Both callbacks receive the message that was on screen. */
  onSend: (shown: WordsToConfirm) => void;
  onCopy?: (shown: WordsToConfirm) => void;
  onCancel: () => void;
  style?: StyleProp<ViewStyle>;
};

export function ConfirmBar({
  pending,
  canSend = true,
  isSending = false,
  onSend,
  onCopy,
  onCancel,
  style,
}: ConfirmBarProps) {
  const unseenLines = useUnseenLines(sightIdOf(pending));
  return (
    <View style={[styles.bar, style]} testID="sandbox-confirm">
      <Text style={[dockStyles.title, styles.title]}>{t('inlineUi.confirmTitle')}</Text>
      <Words key={sightIdOf(pending)} pending={pending} />
      {pending.holdsSecret && <FailureText>{t('inlineUi.holdsSecret')}</FailureText>}
      {!canSend && <Text style={styles.caption}>{t('inlineUi.noOriginSession')}</Text>}
      <AnswerRow unasked={pending}>
        <Button
          label={t('inlineUi.confirmCancel')}
          variant="secondary"
          size="compact"
          onPress={onCancel}
          testID="sandbox-cancel"
        />
        <Button
          label={approvalLabel(t(canSend ? 'inlineUi.confirmSend' : 'inlineUi.copyAsPrompt'), unseenLines)}
          size="compact"
          loading={isSending}
          onPress={() => (canSend ? onSend : onCopy)?.(pending)}
          testID={canSend ? 'sandbox-send' : 'sandbox-copy'}
        />
      </AnswerRow>
    </View>
  );
}

/** Shows the whole message. A long one is folded with the number of hidden characters, and a press unfolds it. */
function Words({ pending }: { pending: PendingConfirmation }) {
  const { request } = pending;
  const sightId = sightIdOf(pending);
  const view = useRequestPart(sightId, 'rows');
  const [isOpen, setIsOpen] = useState(false);
  const line = readableLine(request);
  const data = request.type === 'submit' ? `${request.action} · ${JSON.stringify(request.data)}` : '';
  const hiddenChars = isOpen ? 0 : line.length + data.length - folded(line).length - folded(data).length;
  const here = isOpen ? 0 : hiddenLines(line, folded(line).length) + hiddenLines(data, folded(data).length);
  useEffect(() => noteFolded(sightId, 'rows', { here, inCard: 0 }), [sightId, here]);
  const shown = (text: string) => revealHidden(isOpen || folded(text) === text ? text : `${folded(text)}…`);
  const canFold = isOpen || hiddenChars > 0;
  return (
    <PlainPressable
      ref={view}
      aria-expanded={canFold ? isOpen : undefined}
      onPress={canFold ? () => setIsOpen(!isOpen) : undefined}
      style={styles.words}
      testID="sandbox-words"
    >
      <Text style={styles.line}>{shown(line)}</Text>
      {data !== '' && <Text style={styles.data}>{shown(data)}</Text>}
      {hiddenChars > 0 && (
        <Text style={[styles.caption, styles.strong]}>{t('toolView.showMore', { count: hiddenChars })}</Text>
      )}
    </PlainPressable>
  );
}

/** Cut by length and not by the space on screen, so that the rest can be counted. */
function folded(text: string): string {
  const start = text.split('\n', FOLDED_LINES).join('\n').slice(0, FOLDED_CHARS);
  return start.length < text.length ? start.trimEnd() : text;
}

const styles = StyleSheet.create((theme) => ({
  bar: {
    gap: ui.space[2],
    margin: ui.space[3],
    marginTop: ui.space[1],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  title: { color: theme.colors.textSecondary },
  words: { gap: ui.space[2] },
  caption: { ...ui.type.caption, ...Typography.default(), color: theme.colors.textSecondary },
  strong: { ...semiBoldText() },
  line: { ...ui.type.body, ...Typography.default(), color: theme.colors.text },
  data: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
