/** Asks the user whether to send the message of an interface to the agent. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import type { PendingConfirmation } from './frameSession';
import { readableLine } from './submitEnvelope';

const DATA_MAX_CHARS = 240;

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
  return (
    <View style={styles.bar} testID="sandbox-confirm">
      <Text style={[styles.caption, semiBoldText()]}>{t('inlineUi.confirmTitle')}</Text>
      <Text selectable numberOfLines={6} style={styles.line}>
        {revealHidden(readableLine(request))}
      </Text>
      {request.type === 'submit' && (
        <Text selectable numberOfLines={4} style={styles.data}>
          {revealHidden(`${request.action} · ${shortened(JSON.stringify(request.data))}`)}
        </Text>
      )}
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

function shortened(json: string): string {
  return json.length > DATA_MAX_CHARS ? `${json.slice(0, DATA_MAX_CHARS)}…` : json;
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
  caption: { ...ui.type.caption, ...Typography.default(), color: theme.colors.textSecondary },
  line: { ...ui.type.body, ...Typography.default(), color: theme.colors.text },
  data: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
