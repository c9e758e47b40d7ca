/** The box of a message bubble. It lays out like a plain view and opens the message's menu. */
import type { ReactNode, Ref } from 'react';
import { type GestureResponderEvent, Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { selectsTextByLongPress } from '@/platform/nativeTextSelection';
import type { ContextMenuEntry } from '../menu/contextMenu';
import { useContextMenuTrigger } from '../menu/useContextMenuTrigger';

export type MessageMenuSurfaceProps = {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Called at each secondary click. */
  menuEntries?: () => ContextMenuEntry[];
  surfaceRef?: Ref<View>;
  /** The bubble's text is being selected, so that every touch belongs to the selection. */
  selectionMode?: boolean;
  onLongPress?: (event: GestureResponderEvent) => void;
  testID?: string;
};

export function MessageMenuSurface(props: MessageMenuSurfaceProps) {
  return selectsTextByLongPress() ? <TouchSurface {...props} /> : <ClickSurface {...props} />;
}

/**
 * Has no `onLongPress`, since holding a mouse button down begins a text selection. A long touch raises a context-menu
 * event.
 */
function ClickSurface({
  children,
  style,
  menuEntries,
  surfaceRef,
  selectionMode,
  testID,
}: MessageMenuSurfaceProps) {
  const onContextMenu = useContextMenuTrigger(() => (menuEntries && !selectionMode ? menuEntries() : null), {
    opensByTouch: true,
  });
  return (
    <View ref={surfaceRef} style={style} testID={testID} {...{ onContextMenu }}>
      {children}
    </View>
  );
}

function TouchSurface({
  children,
  style,
  surfaceRef,
  selectionMode,
  onLongPress,
  testID,
}: MessageMenuSurfaceProps) {
  return (
    <Pressable
      ref={surfaceRef}
      style={style}
      testID={testID}
      // Screen readers must reach the text and the buttons inside.
      accessible={false}
      tabIndex={-1}
      onLongPress={selectionMode ? undefined : onLongPress}
    >
      {children}
    </Pressable>
  );
}
