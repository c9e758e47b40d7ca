/** Asks the default persona a question from anywhere on the phone, with a screenshot and spoken or typed text. */
import { useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { RemoteImage } from '@/components/media/RemoteImage';
import { SHARE_TEXTS, sendFailedText } from '@/components/share/shareTexts';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { TextField } from '@/components/ui/FormField';
import { useBannersBottom } from '@/components/ui/layout/bannersBottom';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { sharedFileAddress } from '@/platform/sharedFiles';
import { canPreviewImage } from '@/sync/share/shareContent';
import type { ShareFile } from '@/sync/share/shareDraft';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { QUICK_ASK_PHASE_TEXTS, QUICK_ASK_TEXTS, recipientText } from './quickAskTexts';
import { useQuickAsk } from './useQuickAsk';

export function QuickAskRoute() {
  const { id } = useLocalSearchParams<{ id?: string | string[] }>();
  return <QuickAskScreen draftId={typeof id === 'string' ? id : undefined} />;
}

export function QuickAskScreen({ draftId }: { draftId?: string }) {
  const ask = useQuickAsk(draftId);
  const { busy, error, frozen, phase, wobba } = ask;
  const { top, bottom } = useSafeAreaInsets();
  const paddingTop = top + ui.space[2];
  // The question begins below a banner, such as that of a lost connection.
  const headHeight = Math.max(0, useBannersBottom() - paddingTop);
  if (!ask.owner) {
    return (
      <View style={styles.screen} testID="quick-ask-login">
        <BrowserAuthEntry />
      </View>
    );
  }
  const words = QUICK_ASK_PHASE_TEXTS[phase];
  return (
    <ScreenScroll
      keyboard
      testID="quick-ask-screen"
      style={styles.screen}
      contentContainerStyle={[styles.content, { paddingTop, paddingBottom: bottom + ui.space[4] }]}
    >
      <View style={[styles.head, { minHeight: headHeight }]}>
        <View style={styles.row}>
          <Text accessibilityRole="header" style={styles.title}>
            {QUICK_ASK_TEXTS.title}
          </Text>
          <Button
            label={QUICK_ASK_TEXTS.cancel}
            variant="ghost"
            size="compact"
            disabled={busy}
            onPress={ask.cancel}
            style={styles.cancel}
            testID="quick-ask-cancel"
          />
        </View>
        <Text style={styles.hint} testID="quick-ask-target">
          {wobba ? recipientText(wobba.name) : QUICK_ASK_TEXTS.noComputer}
        </Text>
      </View>
      {ask.screenshot && <Screenshot file={ask.screenshot} />}
      <TextField
        multiline
        accessibilityLabel={QUICK_ASK_TEXTS.question}
        placeholder={words.placeholder}
        value={ask.text}
        onChangeText={ask.write}
        onFocus={ask.stopDictation}
        editable={!busy && !frozen && phase !== 'transcribing'}
        style={styles.question}
        testID="quick-ask-text"
      />
      {ask.pressMicrophone && (
        <View style={styles.row}>
          {phase === 'failed' ? (
            <FailureText color="textDestructive" style={styles.status} testID="quick-ask-listening">
              {words.status}
            </FailureText>
          ) : (
            <Text style={[styles.hint, styles.status]} testID="quick-ask-listening">
              {words.status}
            </Text>
          )}
          <Button
            label={words.microphone}
            variant="secondary"
            size="compact"
            disabled={busy || frozen}
            onPress={ask.pressMicrophone}
            testID="quick-ask-mic"
          />
        </View>
      )}
      {!!error && (
        <FailureText color="textDestructive" testID="quick-ask-error">
          {sendFailedText(error)}
        </FailureText>
      )}
      <Button
        label={busy ? SHARE_TEXTS.sending : error ? SHARE_TEXTS.retry : SHARE_TEXTS.send}
        size="large"
        loading={busy}
        disabled={!ask.canSend}
        onPress={ask.send}
        testID="quick-ask-send"
      />
    </ScreenScroll>
  );
}

function Screenshot({ file }: { file: ShareFile }) {
  return canPreviewImage(file) ? (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={QUICK_ASK_TEXTS.screenshot}
      testID="quick-ask-shot"
    >
      <RemoteImage uri={sharedFileAddress(file.uri)} resizeMode="contain" style={styles.screenshot} />
    </View>
  ) : (
    <Text testID="quick-ask-shot">{file.name}</Text>
  );
}

const SCREENSHOT_HEIGHT = 280;

const styles = StyleSheet.create((theme) => ({
  screen: { flex: 1, backgroundColor: theme.colors.surface },
  content: {
    width: '100%',
    maxWidth: ui.content.dialogWide,
    alignSelf: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[4],
  },
  head: { gap: ui.space[3] },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: ui.space[3] },
  title: { ...ui.type.title, ...semiBoldText(), flexShrink: 1 },
  cancel: { marginRight: -buttonTextInset('compact') },
  hint: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  screenshot: {
    width: '100%',
    height: SCREENSHOT_HEIGHT,
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panelLow,
  },
  question: { minHeight: 88, maxHeight: 180, _web: { fieldSizing: 'content' } },
  status: { flexShrink: 1 },
}));
