import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import type { ToastLayerProps } from './ToastLayer';

export type { ToastLayerProps };

export function ToastLayer({ toast, children }: ToastLayerProps) {
  const words = toast && [toast.title, toast.message].filter(Boolean).join('. ');
  useEffect(() => {
    if (words) AccessibilityInfo.announceForAccessibility(words);
  }, [words]);
  return children;
}
