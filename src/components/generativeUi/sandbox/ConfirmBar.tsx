/** Asks the user whether to send the message of an interface to the agent. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { LongText } from '@/components/ui/request/DetailRows';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import type { PendingConfirmation } from './frameSession';
import { readableLine } from './submitEnvelope';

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
      <Text style={[dockStyles.title, styles.title]}>{t('inlineUi.confirmTitle')}</Text>
      <View style={styles.words} testID="sandbox-words">
        <LongText text={readableLine(request)} style={styles.line} />
        {request.type === 'submit' && (
          <LongText text={`${request.action} · ${JSON.stringify(request.data)}`} style={styles.data} />
        )}
      </View>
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
  line: { ...ui.type.body, ...Typography.default(), color: theme.colors.text },
  data: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
