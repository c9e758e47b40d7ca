/** The simple composer of the developer screens. All its state and actions are props. */
import { useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { AgentInputPanel, ComposerImageStrip } from '@/components/composer/AgentInputPanel';
import type { ComposerAction, ComposerStatusLine } from '@/components/composer/agentInputTypes';
import { ComposerControlButton, ComposerIconButton } from '@/components/composer/ComposerControlButton';
import { ComposerPlusMenu } from '@/components/composer/ComposerPlusMenu';
import { ComposerSendButton } from '@/components/composer/ComposerSendButton';
import { entry, pluginPlusItems } from '@/components/composer/composerPlusItems';
import { FloatingSuggestions } from '@/components/composer/FloatingSuggestions';
import { GoalStatusLine } from '@/components/composer/goal/GoalStatusLine';
import { GoalToolbarButton } from '@/components/composer/goal/GoalToolbarButton';
import type { ComposerPlusItem } from '@/components/composer/plusMenu';
import { SlashCommandMenu } from '@/components/composer/SlashCommandMenu';
import { buildSlashCommands, searchSlashCommands } from '@/components/composer/slashCommands';
import { movedSelection } from '@/components/composer/suggestionList';
import { useComposerAbort } from '@/components/composer/useComposerAbort';
import { Icon } from '@/components/ui/icons/Icon';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import {
  type InputKeyEvent,
  MultiTextInput,
  type MultiTextInputHandle,
  type TextSelection,
} from '@/components/ui/MultiTextInput';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { VoiceRecordingOverlay } from '@/components/voice/VoiceRecordingOverlay';
import { useBriefly } from '@/hooks/useBriefly';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { hapticsLight } from '@/platform/haptics';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import type { GoalAction } from '@/sync/ops/interactions';
import type { Skill } from '@/sync/ops/skills';
import type { GoalState } from '@/sync/session/goalState';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { useSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ThreadChips, ThreadModelButton } from './ThreadChips';
import { ThreadStatusLine } from './ThreadStatusLine';
import {
  activeMention,
  activeSlashWord,
  insertMention,
  type MentionOption,
  matchMentions,
} from './threadMentions';
import { useThreadMedia } from './useThreadMedia';

/**
 * The text belongs to the parent: it comes in as `value` and changes go out through
 * `onChangeText`. The component itself keeps only the selection, the highlighted suggestion, the
 * open menu and the notice.
 */
export type ThreadChatInputProps = {
  value: string;
  placeholder?: string;
  onChangeText: (text: string) => void;
  onSend: () => void;
  /** Whether the model accepts images. */
  supportsVision?: boolean;
  pendingImages?: readonly ComposerImage[];
  onAddImage?: (image: ComposerImage) => void;
  onRemoveImage?: (index: number) => void;
  selectedSkills?: readonly { id: string; name: string }[];
  onRemoveSkill?: (id: string) => void;
  activeSkillCount?: number;
  onSkillClick?: () => void;
  slashSkills?: readonly Skill[];
  onSkillSelect?: (skill: Skill) => void;
  agentCount?: number;
  onAgentClick?: () => void;
  modelName?: string;
  onModelPress?: () => void;
  effortName?: string;
  onEffortPress?: () => void;
  onMcpClick?: () => void;
  onClear?: () => void;
  /**
   * Not read in this component. It reaches the chips and the status line because they receive all
   * props.
   */
  permissionMode?: string | null;
  onPlanMode?: () => void;
  onExitPlanMode?: () => void;
  goalModeActive?: boolean;
  onGoalModeClick?: () => void;
  onGoalModeClose?: () => void;
  /** Whether the agent supports pausing, editing and clearing its goal. */
  goalControlSupported?: boolean;
  goal?: GoalState | null;
  onGoalAction?: (action: GoalAction) => Promise<boolean>;
  /**
   * Starts and stops a recording alike, since the recording overlay calls it to stop. Without it
   * there is no microphone button.
   */
  onMicPress?: () => void;
  isMicActive?: boolean;
  /** Whether a running turn can be stopped. */
  showAbortButton?: boolean;
  /**
   * A turn can be stopped only if this is given and `showAbortButton` is set.
   */
  onAbort?: () => Promise<void>;
  /** What the user can mention. */
  autocompleteOptions?: readonly MentionOption[];
  /**
   * Without it the whole status line is left out, whatever the props after it say.
   */
  connectionStatus?: ComposerStatusLine;
  showNorvoBalance?: boolean;
  /** This machine's quotas are shown after the status. */
  quotaMachineId?: string;
  metadata?: Metadata | null;
  /** Required for compacting the conversation, and for opening pages beside it. */
  sessionId?: string;
  composerActions?: readonly ComposerAction[];
};

/**
 * How long a notice stays unless `setNotice` gets a time of its own, as it does after compacting.
 */
const IMAGE_NOTICE_MS = 3000;
const COMPACT_NOTICE_MS = 3500;

export function ThreadChatInput(props: ThreadChatInputProps) {
  const { value, onChangeText, onSend, placeholder, sessionId, showAbortButton = false } = props;
  const { pendingImages = [], selectedSkills = [], supportsVision = false, onAddImage } = props;
  const { goalControlSupported = false, goal, onGoalAction, onMicPress } = props;
  const input = useRef<MultiTextInputHandle>(null);
  const enterToSend = useSetting('agentInputEnterToSend');
  const [isPlusMenuOpen, setPlusMenuOpen] = useState(false);
  // Until the input reports a selection, the caret is assumed to be at the end of the initial
  // text, so suggestions for a draft fit its last word.
  const [selection, setSelection] = useState<TextSelection>({ start: value.length, end: value.length });
  // May point past the end when typing shortens the list. Use `selected` below, which is kept
  // within range.
  const [selectedIndex, setSelectedIndex] = useState(0);
  const [notice, setNotice] = useBriefly<string>(IMAGE_NOTICE_MS);
  const { isAborting, abort } = useComposerAbort(props.onAbort, showAbortButton);
  const canAbort = showAbortButton && !!props.onAbort;
  const canImage = supportsVision && !!onAddImage;
  const media = useThreadMedia(onAddImage, setNotice);
  // Images or skills alone are enough to send, even with an empty text.
  const hasContent = value.trim() !== '' || pendingImages.length + selectedSkills.length > 0;

  // Callers don't wait for it, which works because `compactedText` turns errors into text instead
  // of rejecting. The notice appears only when compacting has ended.
  const compact = async () => {
    if (sessionId) setNotice(await compactedText(sessionId), COMPACT_NOTICE_MS);
  };

  const cursor = selection.start;
  // Only the text before the caret decides what is offered. With the caret after `/pl` in `/pl
  // more`, the rest of the line plays no part.
  const textBefore = value.slice(0, cursor);
  const slashWord = activeSlashWord(textBefore);
  // Built anew in each render, so that the commands call the current handlers. Compacting has a
  // handler only with a session, and stopping only while a turn can be stopped.
  const commands = buildSlashCommands({
    skills: props.slashSkills,
    onSkillSelect: props.onSkillSelect,
    actions: {
      onModel: props.onModelPress,
      onReasoning: props.onEffortPress,
      onPlan: props.onPlanMode,
      onGoal: props.onGoalModeClick,
      onCompact: sessionId ? () => void compact() : undefined,
      onMcp: props.onMcpClick,
      onClear: props.onClear,
      onStop: canAbort ? () => void abort() : undefined,
    },
  });
  const entries = slashWord ? searchSlashCommands(commands, slashWord.query) : [];
  const mention = activeMention(textBefore);
  // Commands take precedence, so at most one of the two lists has entries. That is why one index
  // and one count serve both.
  const mentions = entries.length > 0 ? [] : matchMentions(props.autocompleteOptions ?? [], mention);
  const offered = entries.length + mentions.length;
  // With three offers an index of 5 becomes 2. With none, the upper limit is -1 and the result is
  // 0.
  const selected = Math.max(0, Math.min(selectedIndex, offered - 1));

  // Sets text and caret in one step through the input's handle, so that the caret doesn't stay at
  // its old place in the changed text. The highlight returns to the first offer, because the old
  // list no longer applies.
  const write = (text: string, at: number) => {
    input.current?.setTextAndSelection(text, { start: at, end: at });
    setSelectedIndex(0);
  };
  // Removes the typed command word up to the caret and keeps what follows. If the word starts at 4
  // and the caret is at 7, `fix /pl now` becomes `fix  now` with the caret at 4.
  const chooseEntry = (index: number) => {
    const chosen = entries[index];
    if (!slashWord || !chosen) return;
    write(value.slice(0, slashWord.start) + value.slice(cursor), slashWord.start);
    // Runs after the word is removed, so that a change which the command makes to the composer
    // comes last.
    chosen.dispatch();
  };
  const chooseMention = (index: number) => {
    const chosen = mentions[index];
    // The index comes from a tap or a key, and the list may be empty by then, so a missing mention
    // is ignored.
    if (!mention || !chosen) return;
    const inserted = insertMention(value, mention, cursor, chosen.id);
    write(inserted.text, inserted.cursor);
  };

  // Returns whether a key was used here. The order of the branches is their priority: stopping
  // comes before the suggestions, and the suggestions come before sending.
  const pressKey = ({ key, shiftKey, metaKey, ctrlKey }: InputKeyEvent): boolean => {
    // While a stop is already under way, Escape doesn't start another one.
    if (key === 'Escape' && canAbort && !isAborting) {
      void abort();
    } else if (offered > 0 && (key === 'ArrowDown' || key === 'ArrowUp')) {
      // Counts from the clamped index, so the highlight moves on from the row that the user sees.
      setSelectedIndex(movedSelection(selected, key === 'ArrowDown' ? 1 : -1, offered));
    } else if (entries.length > 0 && (key === 'Tab' || key === 'Enter')) {
      // While commands are offered, Enter chooses one instead of sending, on every platform and
      // whatever the setting for Enter is.
      chooseEntry(selected);
    } else if (mentions.length > 0) {
      // Only Tab takes a mention. Enter ends here with false, so it doesn't send while mentions
      // are offered.
      if (key !== 'Tab') return false;
      chooseMention(selected);
    } else if (key === 'Enter' && isDesktopWeb() && (metaKey || ctrlKey || (enterToSend && !shiftKey))) {
      // Without content nothing is sent, but the key still counts as used.
      if (hasContent) onSend();
    } else {
      return false;
    }
    return true;
  };

  // The first argument of `entry` is the item's action. It is false or undefined where the feature
  // isn't available: images need a model that accepts them, the camera also needs a device that
  // has one, and the effort needs a name besides its handler.
  const plusItems: ComposerPlusItem[] = [
    ...pluginPlusItems(props.composerActions ?? [], sessionId),
    ...entry(canImage && media.pickImages, {
      id: 'image',
      label: t('i18nSession.addImages'),
      detail: pendingImages.length > 0 ? t('i18nSession.selected', { count: pendingImages.length }) : null,
      icon: 'image-outline',
    }),
    ...entry(canImage && media.hasCamera && media.takePhoto, {
      id: 'camera',
      label: t('i18nSession.takePhoto'),
      icon: 'camera-outline',
    }),
    ...entry(props.onSkillClick, {
      id: 'skills',
      label: 'Skills',
      detail: t('i18nSession.enabledCount', { count: props.activeSkillCount ?? 0 }),
      icon: 'extension-puzzle-outline',
    }),
    ...entry(props.onAgentClick, {
      id: 'agents',
      label: 'Agents',
      detail: t('i18nSession.availableCount', { count: props.agentCount ?? 0 }),
      icon: 'cube-outline',
    }),
    ...entry(props.effortName ? props.onEffortPress : undefined, {
      id: 'effort',
      label: t('i18nSession.effort'),
      detail: props.effortName,
      icon: 'flask-outline',
    }),
    ...entry(props.onGoalModeClick, {
      id: 'goal',
      label: t('i18nSession.goalMode'),
      detail: props.goalModeActive ? t('i18nSession.enabled') : t('i18nSession.tapEnable'),
      icon: 'flag-outline',
    }),
  ];

  // During a recording the overlay takes the place of everything in the panel, including the text
  // field, so `input.current` can be null and is called with `?.`. The column is raised only for
  // the plus menu and the commands, since the mentions lie inside the panel. In a running turn the
  // last button stops while the composer is empty, and sends as soon as there is content.
  return (
    <View style={styles.composer}>
      {notice !== null && (
        <Text role="alert" style={styles.notice}>
          {notice}
        </Text>
      )}
      <View
        style={[
          contentColumnStyle('reading'),
          styles.column,
          (isPlusMenuOpen || entries.length > 0) && styles.raised,
        ]}
      >
        {props.connectionStatus && <ThreadStatusLine {...props} status={props.connectionStatus} />}
        {entries.length > 0 && (
          <FloatingSuggestions>
            {(maxHeight) => (
              <SlashCommandMenu
                entries={entries}
                selectedIndex={selected}
                onSelect={(index) => {
                  // Only a tap gives haptic feedback. The keyboard reaches `chooseEntry` through
                  // `pressKey` without it.
                  hapticsLight();
                  chooseEntry(index);
                }}
                maxHeight={maxHeight}
              />
            )}
          </FloatingSuggestions>
        )}
        <AgentInputPanel onPressBeside={() => input.current?.focus()}>
          {props.isMicActive ? (
            <VoiceRecordingOverlay onStop={onMicPress} />
          ) : (
            <>
              {pendingImages.length > 0 && (
                <ComposerImageStrip images={pendingImages} onRemove={props.onRemoveImage} />
              )}
              <ThreadChips {...props} />
              {goalControlSupported && goal && onGoalAction && (
                <GoalStatusLine
                  goal={goal}
                  onGoalAction={onGoalAction}
                  onGoalModeClose={props.onGoalModeClose}
                />
              )}
              <View style={styles.input}>
                <MultiTextInput
                  ref={input}
                  value={value}
                  onChangeText={onChangeText}
                  onSelectionChange={setSelection}
                  onKeyPress={pressKey}
                  onPasteFiles={canImage ? media.addFiles : undefined}
                  placeholder={placeholder}
                  maxHeight={120}
                  testID="thread-composer"
                />
              </View>
              {mentions.length > 0 && (
                <ScrollView
                  horizontal
                  keyboardShouldPersistTaps="always"
                  contentContainerStyle={styles.mentions}
                >
                  {mentions.map(({ id, description }, index) => (
                    <PlainPressable
                      key={id}
                      feedback="fill"
                      onPress={() => {
                        hapticsLight();
                        // A tap passes its own index and doesn't depend on which mention is
                        // highlighted.
                        chooseMention(index);
                      }}
                      style={[styles.mention, index === selected && styles.selectedMention]}
                      testID={`thread-mention-${id}`}
                    >
                      <Text numberOfLines={1} style={index === selected ? styles.selectedName : styles.name}>
                        {[`@${id}`, description].filter(Boolean).join(' ')}
                      </Text>
                    </PlainPressable>
                  ))}
                </ScrollView>
              )}
              <View style={styles.bar}>
                <ComposerPlusMenu
                  open={isPlusMenuOpen}
                  items={plusItems}
                  onClose={() => setPlusMenuOpen(false)}
                />
                <ComposerIconButton
                  accessibilityLabel={t('i18nSession.addToMessage')}
                  icon="add"
                  onPress={() => setPlusMenuOpen(!isPlusMenuOpen)}
                  testID="thread-plus-button"
                />
                {goalControlSupported && (props.goalModeActive || goal) && (
                  <GoalToolbarButton
                    goal={goal}
                    goalModeActive={props.goalModeActive}
                    onGoalModeClick={props.onGoalModeClick}
                    onGoalModeClose={props.onGoalModeClose}
                    onGoalAction={onGoalAction}
                  />
                )}
                <View style={styles.right}>
                  <ThreadModelButton name={props.modelName} onPress={props.onModelPress} />
                  {onMicPress && (
                    <ComposerControlButton
                      accessibilityLabel={t('i18nWobba.voiceInput')}
                      onPress={onMicPress}
                      tone="primary"
                    >
                      {(tint) => <Icon name="mic-outline" size={18} color={tint} />}
                    </ComposerControlButton>
                  )}
                  <ComposerSendButton
                    slot={canAbort && !hasContent ? 'abort' : 'send'}
                    canSend={hasContent}
                    isBusy={false}
                    isAborting={isAborting}
                    onSend={onSend}
                    onAbort={() => void abort()}
                    stopSize={18}
                  />
                </View>
              </View>
            </>
          )}
        </AgentInputPanel>
      </View>
    </View>
  );
}

/**
 * Always resolves with a text for the notice, whether compacting succeeded, was declined or
 * failed.
 */
async function compactedText(sessionId: string): Promise<string> {
  try {
    // Loaded only when the user compacts. The import is inside the `try`, so a module that fails
    // to load also ends as a notice.
    const { sessionCompact } = await import('@/sync/ops/sessionLifecycle');
    const { compacted, before = 0, after = 0, reason } = await sessionCompact(sessionId);
    // Missing counts are shown as 0. `||` rather than `??` makes an empty reason fall back to the
    // general text too.
    return compacted ? t('i18nSession.compacted', { before, after }) : reason || t('i18nSession.noCompact');
  } catch (error) {
    // Something thrown that isn't an `Error` has no message to rely on, so the general text is
    // shown.
    return error instanceof Error ? error.message : t('i18nSession.compactFailed');
  }
}

/**
 * `minWidth: 0` lets the right group become narrower than its content, so a long model name can
 * give way within the bar. The notice has fixed white text on the theme's warning colour, in every
 * theme.
 */
const styles = StyleSheet.create((theme) => ({
  composer: { alignItems: 'center', gap: ui.space[2], paddingBottom: ui.space[3] },
  notice: {
    ...ui.type.label,
    alignSelf: 'center',
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.warningCritical,
    color: '#FFFFFF',
  },
  column: { paddingHorizontal: ui.space[2] },
  // The open menu covers the content above the composer.
  raised: { zIndex: 10 },
  input: { paddingHorizontal: ui.space[4], paddingTop: ui.space[3] },
  mentions: { gap: ui.space[2], paddingHorizontal: ui.space[3], paddingTop: ui.space[2] },
  mention: {
    maxWidth: 260,
    height: ui.control.compact,
    justifyContent: 'center',
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.chat.panel,
  },
  selectedMention: { backgroundColor: theme.colors.button.primary.background },
  name: { ...ui.type.label, color: theme.colors.text },
  selectedName: { ...ui.type.label, color: theme.colors.button.primary.tint },
  bar: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], padding: ui.space[2] },
  right: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: ui.space[2],
    minWidth: 0,
  },
}));
