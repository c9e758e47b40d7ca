/**
 * A pressable with a look of its own that acts at once, as one does that sends a message. It takes a press once it can
 * have been seen, and after each press it waits again: the second one of a double click would repeat the action.
 */
import { useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { PlainPressable, type PlainPressableProps } from './PlainPressable';
import { SeenFirst } from './SeenFirst';

export function SeenPressable({
  of: subject,
  place,
  onPress,
  ...rest
}: PlainPressableProps & {
  /** What the press is about, if that can change while the button stays. Null if a press does no harm. */
  of?: unknown;
  /** The style of its place among its siblings. */
  place?: StyleProp<ViewStyle>;
}) {
  // Each press replaces the object, and its identity is what the shield compares.
  const [about, setAbout] = useState({ subject });
  if (about.subject !== subject) setAbout({ subject });
  const press = () => {
    setAbout({ subject });
    onPress?.();
  };
  return (
    <SeenFirst of={subject === null || !onPress ? null : about} byPress style={place}>
      <PlainPressable {...rest} onPress={onPress && press} />
    </SeenFirst>
  );
}
