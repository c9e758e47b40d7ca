/** The navigation stack of all screens. */
import { Stack } from 'expo-router';
import { useUnistyles } from 'react-native-unistyles';

export function AppStack() {
  const { theme } = useUnistyles();
  return (
    <Stack
      screenOptions={{
        headerShown: false,
        contentStyle: { backgroundColor: theme.colors.groupped.background },
      }}
    />
  );
}
