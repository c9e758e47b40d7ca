/**
 * A stand-in for the tool card. It names the call and its state and opens to the raw input and output. Of a call that
 * waits for permission it shows the whole input, and takes a plain yes or no. A question can only be declined: a yes
 * would carry no answers.
 */
import { memo, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal';
import { sessionAllow, sessionDeny } from '@/sync/ops/interactions';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { DisplayMessage, ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { failureText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { knownTools } from './knownTools';
import { shorten } from './toolRule';

const OUTPUT_MAX_CHARS = 20_000;

type ToolViewProps = {
  tool: ToolCall;
  metadata: Metadata | null;
  /** The side chain that the call opened. */
  messages?: readonly DisplayMessage[];
  sessionId?: string;
  messageId?: string;
};

export const ToolView = memo(function ToolView({ tool, metadata, messages, sessionId }: ToolViewProps) {
  const { colors } = useUnistyles().theme;
  const [chosen, setChosen] = useState<boolean | null>(null);
  const known = knownTools.get(tool.name);
  const request = tool.permission?.status === 'pending' ? tool.permission : null;
  if (known?.hidden && !request) return null;

  const context = { tool, metadata, messages };
  const title = typeof known?.title === 'function' ? known.title(context) : known?.title;
  const subtitle = known?.extractSubtitle?.(context);
  const open = chosen ?? !!request;
  return (
    <View style={styles.card} testID="tool-view">
      <PlainPressable
        aria-expanded={open}
        onPress={() => setChosen(!open)}
        feedback="fill"
        style={styles.header}
      >
        {known?.icon?.(18, colors.text) ?? (
          <Icon name="construct-outline" size={18} color={colors.textSecondary} />
        )}
        <View style={styles.words}>
          <Text numberOfLines={1} style={styles.title}>
            {title || tool.name}
          </Text>
          {!!subtitle && (
            <Text numberOfLines={1} style={styles.note}>
              {subtitle}
            </Text>
          )}
        </View>
        <CallState tool={tool} />
        <Icon name={open ? 'chevron-down' : 'chevron-forward'} size={16} color={colors.textSecondary} />
      </PlainPressable>
      {open && <RawSection title={t('toolView.input')} text={rawText(tool.input)} />}
      {open && (
        <RawSection title={t('toolView.output')} text={shorten(rawText(tool.result), OUTPUT_MAX_CHARS)} />
      )}
      {request && !!sessionId && (
        <PermissionAnswer
          sessionId={sessionId}
          requestId={request.id}
          isQuestion={tool.name === 'AskUserQuestion'}
        />
      )}
    </View>
  );
});

function CallState({ tool }: { tool: ToolCall }) {
  const permission = tool.permission?.status;
  // That stands beside the answers, where it leaves the title its room.
  if (permission === 'pending') return null;
  if (permission === 'denied' || permission === 'canceled') {
    return <Text style={styles.note}>{t('i18nWobba.notApproved')}</Text>;
  }
  if (tool.state === 'error') return <Text style={styles.failed}>{t('i18nWobba.failed')}</Text>;
  if (tool.state === 'completed') return null;
  return <ActivityIndicator size="small" accessibilityLabel={t('i18nWobba.inProgress')} />;
}

function RawSection({ title, text }: { title: string; text: string }) {
  if (!text) return null;
  return (
    <View style={styles.section}>
      <Text style={styles.note}>{title}</Text>
      <ScrollView nestedScrollEnabled style={styles.raw}>
        <Text selectable style={styles.rawText}>
          {text}
        </Text>
      </ScrollView>
    </View>
  );
}

/** A record shows a field a line, its texts as they are: a command with escaped quotes can't be judged. */
function rawText(value: unknown): string {
  if (typeof value === 'string') return value.trimEnd();
  if (Array.isArray(value) && value.every(isJsonObject)) return value.map(rawText).join('\n');
  if (!isJsonObject(value)) return value == null ? '' : JSON.stringify(value, null, 2);
  return Object.entries(value)
    .map(([field, held]) => [field, rawText(held)] as const)
    .filter(([, text]) => text)
    .map(([field, text]) => `${field}:${text.includes('\n') ? '\n' : ' '}${text}`)
    .join('\n');
}

function PermissionAnswer({
  sessionId,
  requestId,
  isQuestion,
}: {
  sessionId: string;
  requestId: string;
  isQuestion: boolean;
}) {
  // An answer that went through stays on its way until the call's new state comes back and takes the buttons away.
  const [sent, setSent] = useState<'allow' | 'deny' | null>(null);
  const answer = (choice: 'allow' | 'deny') => {
    setSent(choice);
    const call =
      choice === 'allow'
        ? sessionAllow(sessionId, requestId)
        : sessionDeny(sessionId, requestId, undefined, undefined, 'denied');
    call.catch((error) => {
      setSent(null);
      Modal.alert(t('common.error'), failureText(error));
    });
  };
  const button = (choice: 'allow' | 'deny') => ({
    size: 'compact' as const,
    disabled: sent !== null,
    loading: sent === choice,
    onPress: () => answer(choice),
    testID: `permission-${choice}`,
  });
  return (
    <View style={styles.answers}>
      <Text style={styles.waiting}>
        {t(isQuestion ? 'toolView.answerInMessage' : 'i18nWobba.approvalPending')}
      </Text>
      <View style={styles.buttons}>
        <Button {...button('deny')} variant="secondary" label={t('i18nWobba.deny')} />
        {!isQuestion && <Button {...button('allow')} label={t('i18nWobba.allowOnce')} />}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    marginBottom: ui.space[3],
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    minHeight: ui.control.default,
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.card,
  },
  words: { flex: 1, minWidth: 0 },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  waiting: { flexGrow: 1, flexShrink: 1, ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
  failed: { ...ui.type.caption, color: theme.colors.warningCritical },
  section: { gap: ui.space[1], paddingHorizontal: ui.space[3], paddingBottom: ui.space[3] },
  raw: { maxHeight: 240, borderRadius: ui.space[2], backgroundColor: theme.colors.surface },
  rawText: { ...ui.type.caption, ...Typography.mono(), padding: ui.space[2], color: theme.colors.text },
  buttons: { flexDirection: 'row', gap: ui.space[2] },
  answers: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingBottom: ui.space[3],
  },
}));
