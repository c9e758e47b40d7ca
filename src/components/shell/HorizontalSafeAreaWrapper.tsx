/** Keeps the shell clear of the notch and the rounded corners of a phone in landscape. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isWindowsTauri } from '@/components/ui/window/hostWindow';

export function HorizontalSafeAreaWrapper({ children }: { children: ReactNode }) {
  const { left, right } = useSafeAreaInsets();
  const padding = isWindowsTauri() ? null : { paddingLeft: left, paddingRight: right };
  return <View style={{ flex: 1, ...padding }}>{children}</View>;
}
