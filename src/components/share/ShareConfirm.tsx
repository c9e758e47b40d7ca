/** The last step of sharing: to whom, what, and with which words. */
import { Pressable, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { NO_BADGE } from '@/attention/decisionViews';
import { OtherMachineName } from '@/components/machines/PageMachineName';
import { Button } from '@/components/ui/Button';
import { TextField } from '@/components/ui/FormField';
import { AboveKeyboard } from '@/components/ui/layout/AboveKeyboard';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { WobbaAvatar } from '@/components/wobba/WobbaAvatar';
import type { ShareDraft } from '@/sync/share/shareDraft';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SharePreview } from './SharePreview';
import { SHARE_TEXTS, sendFailedText } from './shareTexts';

type ShareConfirmProps = {
  draft: ShareDraft;
  wobbaName: string;
  wobbaColor: string | null;
  prompt: string;
  onPrompt: (text: string) => void;
  error: string;
  busy: boolean;
  /** An earlier attempt has fixed the conversation and the message. */
  frozen: boolean;
  onSend: () => void;
  onClose: () => void;
  /** The safe area's insets. */
  top: number;
  bottom: number;
};

export function ShareConfirm({
  draft,
  wobbaName,
  wobbaColor,
  prompt,
  onPrompt,
  error,
  busy,
  frozen,
  onSend,
  onClose,
  top,
  bottom,
}: ShareConfirmProps) {
  const sendLabel = busy ? SHARE_TEXTS.sending : frozen || error ? SHARE_TEXTS.retry : SHARE_TEXTS.send;
  return (
    <View testID="share-confirm-backdrop" style={[styles.backdrop, { paddingTop: top }]}>
      <AboveKeyboard safeBottom={bottom} reservedBelow={0}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={SHARE_TEXTS.backToList}
          onPress={onClose}
          style={styles.dismiss}
          testID="share-confirm-dismiss"
        />
        <View
          accessibilityViewIsModal
          testID="share-confirm"
          style={[styles.sheet, { paddingBottom: bottom + ui.space[3] }]}
        >
          <View
            accessible
            accessibilityRole="header"
            accessibilityLabel={`${SHARE_TEXTS.recipient} ${wobbaName}`}
            style={styles.title}
            testID="share-confirm-title"
          >
            <Text style={styles.titleText}>{SHARE_TEXTS.recipient}</Text>
            <View testID="share-confirm-wobba">
              <WobbaAvatar color={wobbaColor} badge={NO_BADGE} badgePlacement="none" size={21} />
            </View>
            <Text numberOfLines={1} style={[styles.titleText, styles.name]} testID="share-confirm-wobba-name">
              {wobbaName}
            </Text>
          </View>
          <OtherMachineName machineId={draft.target?.machineId} />
          <SharePreview draft={draft} />
          <View style={styles.compose} testID="share-compose">
            <TextField
              multiline
              accessibilityLabel={SHARE_TEXTS.message}
              placeholder={SHARE_TEXTS.messagePlaceholder}
              value={prompt}
              onChangeText={onPrompt}
              editable={!busy && !frozen}
              style={styles.prompt}
              testID="share-prompt"
            />
            {frozen && <Text style={styles.hint}>{SHARE_TEXTS.frozen}</Text>}
            {!!error && (
              <FailureText color="textDestructive" testID="share-error">
                {sendFailedText(error)}
              </FailureText>
            )}
          </View>
          <View style={styles.buttons}>
            <Button
              label={SHARE_TEXTS.pickAnother}
              variant="secondary"
              disabled={busy || frozen}
              onPress={onClose}
              testID="share-confirm-back"
            />
            <Button label={sendLabel} disabled={busy} onPress={onSend} testID="share-send" />
          </View>
        </View>
      </AboveKeyboard>
    </View>
  );
}

const SHEET_MAX_HEIGHT = 560;
const PROMPT_MAX_HEIGHT = 140;

const styles = StyleSheet.create((theme) => ({
  backdrop: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    zIndex: 1,
    backgroundColor: theme.colors.overlay.scrim,
  },
  dismiss: { flex: 1 },
  sheet: {
    width: '100%',
    maxWidth: ui.content.dialogWide,
    maxHeight: SHEET_MAX_HEIGHT,
    flexShrink: 1,
    alignSelf: 'center',
    gap: ui.space[4],
    paddingTop: ui.space[5],
    paddingHorizontal: ui.space[4],
    borderTopLeftRadius: ui.radius.dialog,
    borderTopRightRadius: ui.radius.dialog,
    backgroundColor: theme.colors.surface,
  },
  title: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  titleText: { ...ui.type.heading, ...semiBoldText() },
  name: { flexShrink: 1 },
  compose: { gap: ui.space[2] },
  prompt: { maxHeight: PROMPT_MAX_HEIGHT, _web: { fieldSizing: 'content' } },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));
