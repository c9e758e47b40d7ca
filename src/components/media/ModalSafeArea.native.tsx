/*
 * Mounts a provider of its own, so the insets are those of the dialog's window. While they are
 * still null, the children aren't called.
 */
import {
  initialWindowMetrics,
  SafeAreaInsetsContext,
  SafeAreaProvider,
} from 'react-native-safe-area-context';
import type { ModalSafeAreaProps } from './ModalSafeArea';

export type { ModalSafeAreaProps };

export function ModalSafeArea({ children }: ModalSafeAreaProps) {
  return (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <SafeAreaInsetsContext.Consumer>
        {(insets) => insets && children(insets)}
      </SafeAreaInsetsContext.Consumer>
    </SafeAreaProvider>
  );
}
