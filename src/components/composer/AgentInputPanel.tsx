/** The surface of the composer, which contains everything that the next message consists of. */
import { type ReactNode, useState } from 'react';
import { Platform, ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ComposerThumbnail } from './ComposerThumbnail';
import { composerControl } from './composerControl';

const THUMBNAIL_SIZE = 64;
const REMOVE_SIZE = 20;
const REMOVE_SLOP = 8;
const BORDER = 1;
const CONTROLS = 'button, a, [role], [tabindex="0"]';

type Press = { target: unknown; preventDefault(): void };

export function AgentInputPanel({
  onPressBeside,
  mayShrink = false,
  above,
  children,
}: {
  onPressBeside: () => void;
  /** Whether the page around the composer may leave it too little room, as it does while messages are queued. */
  mayShrink?: boolean;
  /** Gives way where there is little room, so that the rest stays whole. */
  above?: ReactNode;
  children: ReactNode;
}) {
  // It follows the content a moment late, which would show as a gap below a text that was just sent.
  const [wholeHeight, setWholeHeight] = useState(0);
  const focusKeepers = {
    onMouseDown: (event: Press) => keepFocus(event, onPressBeside),
    onPointerDown: keepFocusOnDisabled,
  };
  return (
    <View
      {...(Platform.OS === 'web' && focusKeepers)}
      style={[styles.panel, mayShrink && { minHeight: wholeHeight }]}
    >
      {above}
      <View onLayout={({ nativeEvent }) => setWholeHeight(nativeEvent.layout.height + 2 * BORDER)}>
        {children}
      </View>
    </View>
  );
}

/** A browser would move the focus when someone presses outside the text, and close the keyboard of a phone. */
function keepFocus(event: Press, onPressBeside: () => void): void {
  const { target } = event;
  if (!(target instanceof Element) || target.closest('textarea, input')) return;
  event.preventDefault();
  if (!target.closest(CONTROLS)) onPressBeside();
}

/** A disabled button fires no mouse events, but still takes the focus away. */
function keepFocusOnDisabled(event: Press): void {
  if (event.target instanceof Element && event.target.closest(':disabled')) event.preventDefault();
}

export function ComposerImageStrip({
  images,
  onRemove,
}: {
  images: readonly ComposerImage[];
  onRemove?: (index: number) => void;
}) {
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="always"
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.images}
      style={styles.strip}
      testID="composer-images"
    >
      {images.map(({ uri }, index) => (
        <View key={index}>
          <ComposerThumbnail uri={uri} size={THUMBNAIL_SIZE} />
          {onRemove && (
            <PlainPressable
              accessibilityLabel={t('i18nSession.removeImage')}
              hitSlop={REMOVE_SLOP}
              onPress={() => onRemove(index)}
              style={styles.remove}
              testID={`composer-image-remove-${index}`}
            >
              <Icon name="close" size={14} color="#FFFFFF" />
            </PlainPressable>
          )}
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    ...composerControl.panel,
    flexShrink: 1,
    justifyContent: 'flex-end',
    borderWidth: BORDER,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.composerBackground,
    _web: { '_focus-within': { borderColor: theme.colors.radio.inactive } },
  },
  strip: { flexGrow: 0 },
  images: { gap: ui.space[2], padding: ui.space[3], paddingBottom: ui.space[1] },
  remove: {
    ...hitArea(REMOVE_SLOP),
    position: 'absolute',
    top: 4,
    right: 4,
    width: REMOVE_SIZE,
    height: REMOVE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
}));
