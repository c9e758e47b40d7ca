/** Asks the user whether to send the message of an interface to the agent. */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import type { PendingConfirmation } from './frameSession';
import { readableLine } from './submitEnvelope';

const DATA_MAX_CHARS = 240;
const LINES_MAX = 6;
const DATA_LINES_MAX = 4;
/** A line has at least as many characters, also in Chinese, in large letters and on a narrow phone. */
const LINE_CHARS = 10;

type ConfirmBarProps = {
  pending: PendingConfirmation;
  canSend?: boolean;
  isSending?: boolean;
  /** Both callbacks receive the message that was on screen. */
  onSend: (shown: PendingConfirmation) => void;
  onCopy?: (shown: PendingConfirmation) => void;
  onCancel: () => void;
};

export function ConfirmBar({
  pending,
  canSend = true,
  isSending = false,
  onSend,
  onCopy,
  onCancel,
}: ConfirmBarProps) {
  const { request } = pending;
  const line = revealHidden(readableLine(request));
  const data = request.type === 'submit' ? revealHidden(JSON.stringify(request.data)) : '';
  const [unfolded, setUnfolded] = useState<PendingConfirmation | null>(null);
  const isFolded = unfolded !== pending && (mayBeCut(line, LINES_MAX) || mayBeCut(data, DATA_LINES_MAX));
  return (
    <View style={styles.bar} testID="sandbox-confirm">
      <Text style={[styles.caption, semiBoldText()]}>{t('inlineUi.confirmTitle')}</Text>
      <ScrollView style={styles.message}>
        <PlainPressable
          aria-expanded={isFolded ? false : undefined}
          onPress={isFolded ? () => setUnfolded(pending) : undefined}
          style={styles.texts}
        >
          <Text selectable numberOfLines={isFolded ? LINES_MAX : undefined} style={styles.line}>
            {line}
          </Text>
          {request.type === 'submit' && (
            <Text selectable numberOfLines={isFolded ? DATA_LINES_MAX : undefined} style={styles.data}>
              {`${request.action} · ${isFolded ? shortened(data) : data}`}
            </Text>
          )}
        </PlainPressable>
      </ScrollView>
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
          label={t(canSend ? 'inlineUi.confirmSend' : 'inlineUi.copyAsPrompt')}
          size="compact"
          loading={isSending}
          onPress={() => (canSend ? onSend : onCopy)?.(pending)}
          testID={canSend ? 'sandbox-send' : 'sandbox-copy'}
        />
      </AnswerRow>
    </View>
  );
}

function mayBeCut(text: string, linesMax: number): boolean {
  const lines = text.split('\n').map(({ length }) => 1 + Math.floor(length / LINE_CHARS));
  return lines.reduce((sum, count) => sum + count, 0) > linesMax;
}

function shortened(json: string): string {
  return json.length > DATA_MAX_CHARS ? `${json.slice(0, DATA_MAX_CHARS)}…` : json;
}

const styles = StyleSheet.create((theme) => ({
  bar: {
    // In a frame of a fixed height, the buttons stay in view.
    flexShrink: 1,
    minHeight: 0,
    gap: ui.space[2],
    margin: ui.space[3],
    marginTop: ui.space[1],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  message: { flexGrow: 0, flexShrink: 1 },
  texts: { gap: ui.space[2] },
  caption: { ...ui.type.caption, ...Typography.default(), color: theme.colors.textSecondary },
  line: { ...ui.type.body, ...Typography.default(), color: theme.colors.text },
  data: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
