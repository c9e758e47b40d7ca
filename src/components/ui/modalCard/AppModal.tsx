/** The frame of every dialog: a glass card, either centred over the blurred window or attached to its bottom edge. */
import { type ReactNode, useId, useState } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWindowValue } from '@/hooks/useWindowValue';
import { useSoftKeyboardHeight } from '@/platform/softKeyboard';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { KeyboardAvoidingView } from '../KeyboardAvoidingView';
import { BlurFill } from '../layer/BlurFill';
import { movingPart } from '../layer/movingPart';
import { WindowLayer, type WindowLayerProps } from '../layer/WindowLayer';
import { useOverlayPlacement } from '../occlusion/useOverlayPlacement';
import { AppSheet } from '../sheet/AppSheet';
import { maxHeightIn, modalCardMaxHeight } from './cardRules';
import { DialogWordsContext } from './dialogWords';
import { GlassCard } from './GlassCard';

const SCREEN_BLUR = 36;

export type AppModalProps = Pick<WindowLayerProps, 'initialFocus'> & {
  visible: boolean;
  /** Called when the user wants to close it. The owner decides. */
  onClose: () => void;
  children: ReactNode;
  /** With "auto", phones show a sheet and other devices a centred dialog. */
  variant?: 'auto' | 'center' | 'sheet';
  /** Width of the centred dialog. */
  width?: number;
  maxWidth?: number;
  dismissOnBackdrop?: boolean;
  /** The colour behind the centred dialog, if it isn't the theme's. */
  backdropColor?: string;
  /** Whether closing would lose what the user has typed. By default, anything typed into a `TextField` counts. */
  hasWords?: boolean;
  /** Keeps the card clear of the soft keyboard. */
  avoidKeyboard?: boolean;
  /** With false, the children draw the whole card. */
  chrome?: boolean;
  cardStyle?: StyleProp<ViewStyle>;
};

export function AppModal({
  visible,
  onClose,
  children,
  variant = 'auto',
  width = ui.content.dialog,
  maxWidth = width,
  dismissOnBackdrop = true,
  backdropColor,
  hasWords,
  avoidKeyboard = false,
  chrome = true,
  cardStyle,
  initialFocus,
}: AppModalProps) {
  const { theme } = useUnistyles();
  const isSplit = useIsTablet();
  const wantsSheet = variant === 'sheet' || (variant === 'auto' && !isSplit);
  // An open dialog keeps its frame: another one would mount its content anew.
  const [isSheet, setIsSheet] = useState(wantsSheet);
  if (!visible && isSheet !== wantsSheet) setIsSheet(wantsSheet);
  const keyboardHeight = useSoftKeyboardHeight(avoidKeyboard && visible);
  const windowHeight = useWindowValue((window) => window.height);
  const maxHeight = modalCardMaxHeight(maxHeightIn(cardStyle), Math.max(0, windowHeight - keyboardHeight));
  const placement = useOverlayPlacement('modal', { space: 'portal', active: visible && !isSheet });
  const right = Math.max(0, placement.rightInset);
  const id = useId();
  const words = { titleId: `${id}title`, descriptionId: `${id}description` };
  const [hasTyped, setHasTyped] = useState(false);
  if (!visible && hasTyped) setHasTyped(false);
  const layer = { visible, initialFocus, hasWords: hasWords ?? hasTyped, ...words };

  const card = (
    <DialogWordsContext value={{ ...words, noteTyping: setHasTyped }}>
      {chrome ? (
        <GlassCard isSheet={isSheet && !isSplit} style={[cardStyle, { maxHeight }]}>
          {children}
        </GlassCard>
      ) : (
        <View style={cardStyle}>{children}</View>
      )}
    </DialogWordsContext>
  );

  if (isSheet) {
    return (
      <AppSheet {...layer} testID="app-modal-sheet" onClose={onClose} dismissOnBackdrop={dismissOnBackdrop}>
        <View style={[styles.sheet, keyboardHeight > 0 && { paddingBottom: keyboardHeight }]}>{card}</View>
      </AppSheet>
    );
  }

  const Container = avoidKeyboard ? KeyboardAvoidingView : View;
  return (
    <WindowLayer {...layer} animation="fade" onRequestClose={onClose}>
      <View style={[styles.fill, { right }]}>
        <BlurFill intensity={SCREEN_BLUR} dark={theme.dark} fades />
      </View>
      <Pressable
        {...movingPart('fade')}
        accessibilityRole="button"
        accessibilityLabel={t('modals.closeDialog')}
        // The keyboard uses Escape instead.
        tabIndex={-1}
        onPress={dismissOnBackdrop && !layer.hasWords ? onClose : undefined}
        style={[
          styles.fill,
          theme.dark ? styles.darkBackdrop : styles.lightBackdrop,
          !!backdropColor && { backgroundColor: backdropColor },
          { right },
        ]}
      />
      <Container
        {...(avoidKeyboard && { behavior: 'height' })}
        pointerEvents="box-none"
        style={[styles.container, { paddingRight: right }]}
      >
        <View
          {...movingPart('grow')}
          pointerEvents="box-none"
          style={[styles.column, { maxWidth: Math.min(width, maxWidth) }]}
        >
          {card}
        </View>
      </Container>
    </WindowLayer>
  );
}

const styles = StyleSheet.create({
  fill: { position: 'absolute', top: 0, bottom: 0, left: 0 },
  darkBackdrop: { backgroundColor: 'rgba(0,0,0,0.52)' },
  lightBackdrop: { backgroundColor: 'rgba(12,12,12,0.30)' },
  container: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  column: { width: '100%', height: '100%', justifyContent: 'center', paddingHorizontal: ui.space[4] },
  sheet: { width: '100%' },
});
