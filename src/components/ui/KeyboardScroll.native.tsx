/** A scroll view that keeps the focused input clear of the soft keyboard. */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, ScrollView, TextInput, View } from 'react-native';
import type { KeyboardScrollProps } from './KeyboardScroll';

export function KeyboardScroll({ bottomOffset, children, ...rest }: KeyboardScrollProps) {
  const scroll = useRef<ScrollView>(null);
  const scrolledTo = useRef(0);
  /** In the window; null while the keyboard is away. */
  const keyboardTop = useRef<number | null>(null);
  const [covered, setCovered] = useState(0);

  const revealInput = () => {
    const top = keyboardTop.current;
    if (top === null) return;
    TextInput.State.currentlyFocusedInput()?.measureInWindow((_x, y, _width, height) => {
      const hidden = y + height + bottomOffset - top;
      if (hidden > 0) scroll.current?.scrollTo({ y: scrolledTo.current + hidden });
    });
  };

  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) => {
      keyboardTop.current = endCoordinates.screenY;
      // Where the system has made the window smaller, the keyboard covers nothing of it.
      scroll.current?.getNativeScrollRef()?.measureInWindow((_x, y, _width, height) => {
        setCovered(Math.max(0, y + height - endCoordinates.screenY));
      });
    });
    const hidden = Keyboard.addListener('keyboardDidHide', () => {
      keyboardTop.current = null;
      setCovered(0);
    });
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);

  return (
    <ScrollView
      {...rest}
      ref={scroll}
      onContentSizeChange={revealInput}
      onFocus={revealInput}
      onScroll={({ nativeEvent }) => {
        scrolledTo.current = nativeEvent.contentOffset.y;
      }}
      scrollEventThrottle={16}
    >
      {children}
      {/* Room to scroll the last inputs above the keyboard. */}
      <View style={{ height: covered }} />
    </ScrollView>
  );
}
