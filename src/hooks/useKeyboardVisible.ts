import { useEffect, useState } from 'react';
import { isKeyboardOpen, keyboardEvents } from '@/platform/softKeyboard';

/** Changes as the keyboard begins to move. The library's own hook would report a closing only at its end. */
export function useKeyboardVisible(): boolean {
  const [visible, setVisible] = useState(isKeyboardOpen);
  useEffect(() => {
    const subscriptions = [
      keyboardEvents.addListener('keyboardWillShow', () => setVisible(true)),
      keyboardEvents.addListener('keyboardWillHide', () => setVisible(false)),
      // For a component that mounts while the keyboard is already closing.
      keyboardEvents.addListener('keyboardDidHide', () => setVisible(false)),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, []);
  return visible;
}
