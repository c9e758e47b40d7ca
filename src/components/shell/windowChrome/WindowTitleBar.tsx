/** The caption buttons of a Windows desktop window. On macOS and Linux, the system draws its own. */
import { useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { isWindowsTauri } from '@/components/ui/window/hostWindow';
import { WINDOWS_CAPTION_WIDTH } from '@/components/ui/window/windowControlInsets';
import { useWindowValue } from '@/hooks/useWindowValue';
import { windowOperation } from '@/platform/desktopWindow';
import { ui } from '@/theme/sizeTokens';
import { CaptionGlyph, type CaptionGlyphKind } from './CaptionGlyph';

/** Dragging the window's edge changes its size in every frame, so the host is called only once the size is stable. */
const RESIZE_REST_MS = 100;

/** Dialogs lie in layers with a `zIndex` of 9999, and the window must be closable while one is open. */
const ABOVE_DIALOGS = 10_001;

export function WindowTitleBar() {
  return isWindowsTauri() ? createPortal(<CaptionButtons />, document.body) : null;
}

function CaptionButtons() {
  const maximized = useIsMaximized();
  return (
    // These are for the pointer only: the keyboard has the system's shortcuts for all three.
    <View style={styles.bar} aria-hidden>
      <CaptionButton glyph="minimize" press={() => windowOperation('minimize')} />
      <CaptionButton
        glyph={maximized ? 'restore' : 'maximize'}
        press={() => windowOperation('toggleMaximize')}
      />
      <CaptionButton glyph="close" press={() => windowOperation('close')} />
    </View>
  );
}

function CaptionButton({ glyph, press }: { glyph: CaptionGlyphKind; press: () => Promise<unknown> }) {
  const { theme } = useUnistyles();
  const [hovered, setHovered] = useState(false);
  const { header, status, surfaceRipple } = theme.colors;
  const isRed = hovered && glyph === 'close';
  const background = isRed ? status.error : hovered ? surfaceRipple : 'transparent';
  return (
    <Pressable
      testID={`window-${glyph}`}
      tabIndex={-1}
      onPress={press}
      onHoverIn={() => setHovered(true)}
      onHoverOut={() => setHovered(false)}
      style={({ pressed }) => [styles.button, { backgroundColor: background, opacity: pressed ? 0.76 : 1 }]}
    >
      <CaptionGlyph kind={glyph} color={isRed ? status.onError : header.tint} />
    </Pressable>
  );
}

function useIsMaximized(): boolean {
  const [maximized, setMaximized] = useState(false);
  const size = useWindowValue(({ width, height }) => `${width} × ${height}`);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the answer can change only with the size
  useEffect(() => {
    const timer = setTimeout(async () => {
      setMaximized((await windowOperation('isMaximized')) === true);
    }, RESIZE_REST_MS);
    return () => clearTimeout(timer);
  }, [size]);
  return maximized;
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    top: 0,
    right: 0,
    zIndex: ABOVE_DIALOGS,
    flexDirection: 'row',
    width: WINDOWS_CAPTION_WIDTH,
    height: ui.control.compact,
  },
  button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
