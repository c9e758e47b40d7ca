import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';

/** Fills its parent and hands its height to views that must be given one. */
export function MeasuredArea({
  children,
  testID,
}: {
  children: (height: number) => ReactNode;
  testID?: string;
}) {
  const [height, setHeight] = useState(0);
  return (
    <View
      style={styles.area}
      onLayout={({ nativeEvent }) => setHeight(Math.floor(nativeEvent.layout.height))}
      testID={testID}
    >
      {height > 0 && children(height)}
    </View>
  );
}

const styles = StyleSheet.create({ area: { flex: 1, minHeight: 0 } });
