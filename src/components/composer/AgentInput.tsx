/**
 * The composer at the foot of a conversation. The screen owns what it holds and does what it asks for; the composer itself
 * knows only what it looks like: the caret, open menus, a stop under way.
 */
import { useImperativeHandle, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { AnsweringCapsule, ReplyCapsule } from '@/components/chat/ReplyCapsule';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import {
  type InputKeyEvent,
  MultiTextInput,
  type MultiTextInputHandle,
} from '@/components/ui/MultiTextInput';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { attachmentsInFlight, attachmentsSendable } from '@/sync/attachments/composerAttachments';
import { NORVO_PERMISSION_MODES } from '@/sync/settings/permissionModes';
import { useSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { AgentInputPanel, ComposerImageStrip } from './AgentInputPanel';
import type { AgentInputProps } from './agentInputTypes';
import { ComposerIconButton } from './ComposerControlButton';
import { ComposerPlusMenu } from './ComposerPlusMenu';
import { ComposerSendButton } from './ComposerSendButton';
import { composerKeyAction } from './composerKeys';
import type { ComposerPlusItem } from './plusMenu';
import { QueuedMessagesPanel } from './QueuedMessagesPanel';
import { UserComposerStrip } from './UserComposerStrip';
import { useComposerAbort } from './useComposerAbort';
import { wobbaSendSlot } from './wobbaComposer';

const FIELD_PADDING = 8;
const ignore = () => {};
const NO_ITEMS: readonly ComposerPlusItem[] = [];

export function AgentInput(props: AgentInputProps) {
  const { ref, value, onChangeText, placeholder, sessionId, metadata, currentPath, wobbaIm = false } = props;
  const { pendingImages = [], pendingAttachments = [], queuedMessages = [], showAbortButton = false } = props;
  const input = useRef<MultiTextInputHandle>(null);
  const { isCompact } = useContentWidth();
  const enterToSend = useSetting('agentInputEnterToSend');
  const [isPlusMenuOpen, setPlusMenuOpen] = useState(false);
  const { isAborting, abort } = useComposerAbort(props.onAbort, showAbortButton);
  useImperativeHandle(ref, () => ({
    setTextAndSelection: (text, selection) => input.current?.setTextAndSelection(text, selection),
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
  }));

  const hasContent = value.trim() !== '' || pendingImages.length + pendingAttachments.length > 0;
  // A file whose transfer has failed would be missing from the message.
  const canSend =
    hasContent && !props.isSendDisabled && !props.isSending && attachmentsSendable(pendingAttachments);
  const canAbort = showAbortButton && !!props.onAbort;

  const send = () => {
    if (canSend) props.onSend();
  };
  const stop = () => {
    // The button goes away, and would take the focus along.
    if (isDesktopWeb()) input.current?.focus();
    void abort();
  };

  const pressKey = (event: InputKeyEvent): boolean => {
    const action = composerKeyAction(event, {
      dictationBlocked: false,
      menuOpen: false,
      canAbort: canAbort && !isAborting,
      isDesktop: isDesktopWeb(),
      enterToSend,
      isAgentWorking: showAbortButton,
      hasContent,
    });
    switch (action) {
      case 'abort':
        stop();
        break;
      case 'send':
        send();
        break;
      case 'steer':
        if (canSend || !hasContent) props.onSteerSend?.();
        break;
      case 'cyclePermissionMode':
        if (!props.onPermissionModeChange) return false;
        props.onPermissionModeChange(nextPermissionMode(props.permissionMode));
        break;
    }
    return action !== null;
  };

  const closePlusMenu = () => {
    setPlusMenuOpen(false);
    if (isDesktopWeb()) input.current?.focus();
  };

  return (
    <View
      style={[
        contentColumnStyle('reading'),
        styles.column,
        { paddingHorizontal: isCompact ? ui.space[2] : ui.space[4] },
        isPlusMenuOpen && styles.raised,
      ]}
    >
      {!wobbaIm && sessionId && (
        <UserComposerStrip
          sessionId={sessionId}
          machineId={metadata?.machineId ?? null}
          workdir={currentPath ?? undefined}
        />
      )}
      <AgentInputPanel onPressBeside={() => input.current?.focus()}>
        {queuedMessages.length > 0 && (
          <QueuedMessagesPanel
            messages={queuedMessages}
            onEdit={props.onEditQueued ?? ignore}
            onDelete={props.onDeleteQueued ?? ignore}
            onSteer={props.onSteerQueued}
          />
        )}
        {props.answeringQuestion && (
          <AnsweringCapsule question={props.answeringQuestion} onCancel={props.onCancelAnswering ?? ignore} />
        )}
        {props.replyTo && (
          <ReplyCapsule excerpt={props.replyTo.excerpt} onCancel={props.onCancelReply ?? ignore} />
        )}
        {pendingImages.length > 0 && pendingAttachments.length === 0 && (
          <ComposerImageStrip images={pendingImages} onRemove={props.onRemoveImage} />
        )}
        <View style={[styles.inputRow, { minHeight: props.minHeight ?? ui.control.default }]}>
          <MultiTextInput
            ref={input}
            value={value}
            onChangeText={onChangeText}
            placeholder={placeholder}
            accessibilityLabel={t('session.inputPlaceholder')}
            maxHeight={120}
            paddingTop={FIELD_PADDING}
            paddingBottom={FIELD_PADDING}
            onKeyPress={pressKey}
            testID="chat-composer"
          />
        </View>
        <View style={styles.bar} testID="composer-bottom-bar">
          <ComposerPlusMenu
            open={isPlusMenuOpen}
            items={NO_ITEMS}
            layout={wobbaIm ? 'grid' : 'list'}
            onClose={closePlusMenu}
            topObstruction={props.topObstruction}
          />
          <View style={styles.left}>
            <ComposerIconButton
              accessibilityLabel={t('i18nSession.addToMessage')}
              icon={wobbaIm ? 'add-circle-outline' : 'add'}
              onPress={() => setPlusMenuOpen(!isPlusMenuOpen)}
              testID="composer-plus-button"
            />
          </View>
          <View style={styles.right}>
            <ComposerSendButton
              slot={wobbaSendSlot({ hasContent, canAbort })}
              canSend={canSend}
              isBusy={!!props.isSending || attachmentsInFlight(pendingAttachments)}
              isAborting={isAborting}
              onSend={send}
              onAbort={stop}
              stopSize={wobbaIm ? 16 : 18}
            />
          </View>
        </View>
      </AgentInputPanel>
    </View>
  );
}

function nextPermissionMode(mode: string | null | undefined): string {
  const at = NORVO_PERMISSION_MODES.findIndex((known) => known === (mode ?? 'default'));
  return NORVO_PERMISSION_MODES[at + 1] ?? NORVO_PERMISSION_MODES[0];
}

const styles = StyleSheet.create({
  column: { paddingTop: ui.space[1], paddingBottom: ui.space[3] },
  // The open menu lies over the transcript.
  raised: { zIndex: 10 },
  inputRow: { justifyContent: 'center', paddingHorizontal: ui.space[4], paddingTop: ui.space[1] },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[2],
    padding: ui.space[2],
  },
  left: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: ui.space[2], minWidth: 0 },
  right: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
});
