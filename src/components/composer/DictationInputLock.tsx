/** Covers the text field while the user dictates into it. A tap on the cover ends the recording. */
import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { MultiTextInputHandle } from '@/components/ui/MultiTextInput';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { t } from '@/text';
import { dictationGlow } from './dictationGlow';

export type DictationInputLockProps = {
  /** Whether this conversation's dictation is starting, recording or finishing. */
  busy: boolean;
  recording: boolean;
  /** Whether the composer's screen is in front. */
  active: boolean;
  sessionId?: string;
  inputRef: RefObject<Pick<MultiTextInputHandle, 'focus' | 'blur'> | null>;
  onStop: () => unknown;
  style?: StyleProp<ViewStyle>;
  children: (editable: boolean) => ReactNode;
};

const RADIUS = 10;
const ignore = () => {};

export function DictationInputLock({
  busy,
  recording,
  active,
  sessionId,
  inputRef,
  onStop,
  style,
  children,
}: DictationInputLockProps) {
  const { dark } = useUnistyles().theme;
  const { isStopping, stop } = useStopAndRefocus({ busy, active, sessionId, inputRef, onStop });
  const isLocked = busy || isStopping;
  const isRecording = recording && !isStopping;
  const isGlowing = isRecording && active;
  const { color, rings } = dictationGlow(dark);

  return (
    <View style={[styles.field, isLocked && styles.locked, style]}>
      {isGlowing &&
        rings.map(({ inset, width, opacity }) => (
          <View
            key={inset}
            style={[
              styles.over(inset),
              styles.untouchable,
              { borderWidth: width, borderColor: color, opacity },
            ]}
          />
        ))}
      {children(!isLocked)}
      {isLocked && (
        <PlainPressable
          accessibilityLabel={t(isRecording ? 'i18nOther.dictationFinish' : 'i18nOther.dictationWait')}
          aria-busy={!isRecording}
          onPress={() => {
            if (recording && active) stop();
          }}
          style={[styles.over(0), isGlowing ? styles.glowing(color, dark) : styles.waiting]}
          testID="dictation-lock"
        />
      )}
    </View>
  );
}

type LockState = Pick<DictationInputLockProps, 'busy' | 'active' | 'sessionId' | 'inputRef' | 'onStop'>;

/**
 * Closes the keyboard while the field is locked, and opens it again after the user has stopped the dictation here. On a
 * desktop the field gets the focus back in any case, unless the user writes elsewhere by then.
 */
function useStopAndRefocus({ busy, active, sessionId, inputRef, onStop }: LockState) {
  const [stopOf, setStopOf] = useState<{ sessionId?: string } | null>(null);
  const running = useRef<object>(null);
  const willRefocus = useRef(false);
  const isStopping = active && stopOf !== null && stopOf.sessionId === sessionId;
  const isLocked = busy || isStopping;

  // After leaving the screen or the conversation, its keyboard must not open again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the end of a conversation counts, not its id.
  useEffect(() => {
    if (!active) return;
    return () => {
      running.current = null;
      willRefocus.current = false;
      setStopOf(null);
    };
  }, [active, sessionId]);

  useLayoutEffect(() => {
    if (!isLocked) return;
    inputRef.current?.blur();
    willRefocus.current = isDesktopWeb();
  }, [isLocked, inputRef]);

  useEffect(() => {
    if (isLocked || !active || !willRefocus.current) return;
    // The field can be edited again from the next frame on.
    const frame = requestAnimationFrame(() => {
      const isFree = !isDesktopWeb() || document.activeElement?.matches('body, button');
      if (willRefocus.current && isFree) inputRef.current?.focus();
      willRefocus.current = false;
    });
    return () => cancelAnimationFrame(frame);
  }, [isLocked, active, inputRef]);

  const stop = () => {
    if (running.current) return;
    const own = { sessionId };
    running.current = own;
    willRefocus.current = true;
    setStopOf(own);
    void Promise.resolve()
      .then(onStop)
      // The dictation shows its failures itself.
      .catch(ignore)
      .then(() => {
        if (running.current !== own) return;
        running.current = null;
        setStopOf(null);
      });
  };
  return { isStopping, stop };
}

const styles = StyleSheet.create((theme) => ({
  field: { borderRadius: RADIUS, overflow: 'visible' },
  locked: { backgroundColor: theme.colors.surfacePressed },
  untouchable: { pointerEvents: 'none' },
  over: (inset: number) => ({
    position: 'absolute',
    top: inset,
    right: inset,
    bottom: inset,
    left: inset,
    borderRadius: RADIUS - inset,
  }),
  glowing: (color: string, dark: boolean) => ({
    borderWidth: 2,
    borderColor: color,
    shadowColor: color,
    shadowRadius: 9,
    shadowOffset: { width: 0, height: 0 },
    shadowOpacity: dark ? 0.65 : 0.45,
  }),
  waiting: { borderWidth: 1, borderColor: theme.colors.textSecondary },
}));
