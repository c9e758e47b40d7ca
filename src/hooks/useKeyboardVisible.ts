import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { type PlatformName, platformName } from '@/platform/runningApp';

/** Android tells of its keyboard only once that has moved. Browsers tell nothing. */
export function keyboardVisibilitySource(platform: PlatformName) {
  return platform === 'android'
    ? ({ emitter: Keyboard, show: 'keyboardDidShow', hide: 'keyboardDidHide' } as const)
    : ({ emitter: Keyboard, show: 'keyboardWillShow', hide: 'keyboardWillHide' } as const);
}

export function useKeyboardVisible(): boolean {
  const [visible, setVisible] = useState(false);
  useEffect(() => {
    const { emitter, show, hide } = keyboardVisibilitySource(platformName());
    const shown = emitter.addListener(show, () => setVisible(true));
    const hidden = emitter.addListener(hide, () => setVisible(false));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  return visible;
}
