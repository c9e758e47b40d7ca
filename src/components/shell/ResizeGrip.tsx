import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { isDesktopWeb } from '@/platform/desktopWeb';

const GRIP_WIDTH = 8;

/** The edge of a column, which the mouse can drag to resize it. A line is visible meanwhile. */
export function ResizeGrip({
  x,
  isResizing,
  onStart,
  testID,
}: {
  /** Position of the edge within the grip's parent. */
  x: number;
  isResizing: boolean;
  onStart: (pointerX: number) => void;
  testID: string;
}) {
  if (!isDesktopWeb()) return null;
  return (
    <View
      onPointerDown={({ nativeEvent }) => nativeEvent.button === 0 && onStart(nativeEvent.clientX)}
      style={[styles.grip, { left: x - GRIP_WIDTH / 2 }]}
      testID={testID}
    >
      {isResizing && <View style={styles.line} />}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  grip: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: GRIP_WIDTH,
    zIndex: 1,
    alignItems: 'center',
    _web: { cursor: 'col-resize', touchAction: 'none', userSelect: 'none' },
  },
  line: { flex: 1, width: 2, backgroundColor: theme.colors.textSecondary },
}));
