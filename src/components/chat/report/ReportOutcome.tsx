import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { useDialogWords } from '@/components/ui/modalCard/dialogWords';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { useBriefly } from '@/hooks/useBriefly';
import type { DiagnosticsUploadResult } from '@/sync/ops/diagnostics';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { bundleSummary, describeUploadError } from './diagnosticsText';

const COPIED_MARK_MS = 1200;

export function ReportOutcome({ result, onClose }: { result: DiagnosticsUploadResult; onClose: () => void }) {
  const { bundle, upload, uploadError } = result;
  const ticket = upload?.ticket;
  const { noteTyping } = useDialogWords();
  useEffect(() => noteTyping?.(false), [noteTyping]);
  return (
    <>
      <AppModalHeader title={t(ticket ? 'diagnostics.uploaded' : 'diagnostics.saved')} />
      <AppModalBody contentContainerStyle={styles.body} testID="report-issue-outcome">
        {!!ticket && <CopyRow label={t('diagnostics.ticket')} value={ticket} />}
        {!!uploadError && (
          <FailureText color="textDestructive">{describeUploadError(uploadError)}</FailureText>
        )}
        <CopyRow label={t('diagnostics.localFile')} value={bundle.path} />
        <Text style={styles.quiet}>{bundleSummary(bundle)}</Text>
      </AppModalBody>
      <AppModalFooter>
        <ModalButton label={t('diagnostics.done')} onPress={onClose} />
      </AppModalFooter>
    </>
  );
}

export function CopyRow({ label, value }: { label: string; value: string }) {
  const { colors } = useUnistyles().theme;
  const [isCopied, setCopied] = useBriefly<true>(COPIED_MARK_MS);
  const [hasFailed, setFailed] = useState(false);

  const copy = async () => {
    setFailed(false);
    const isDone = (await copyTextToClipboard(value)) === 'copied';
    setCopied(isDone ? true : null);
    setFailed(!isDone);
  };

  return (
    <View style={styles.row}>
      <View style={styles.words}>
        <Text style={styles.quiet}>{label}</Text>
        <Text selectable numberOfLines={2} style={styles.value}>
          {value}
        </Text>
        {/* An alert would unmount the dialog. */}
        {hasFailed && <FailureText>{t('common.copyFailed')}</FailureText>}
      </View>
      <Button
        iconOnly
        variant="ghost"
        size="compact"
        accessibilityLabel={t('common.copyLabelled', { label })}
        leading={
          isCopied ? (
            <Icon name="checkmark-outline" size={18} color={colors.success} />
          ) : (
            <Icon name="copy-outline" size={18} color={colors.textSecondary} />
          )
        }
        onPress={copy}
        focusVisibleRing
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[4], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  words: { flex: 1, gap: ui.space[1] },
  value: { ...ui.type.caption, ...Typography.mono() },
  quiet: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
