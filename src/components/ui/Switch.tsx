/**
 * The platform's switch in the theme's colours, and `Deferred`, which keeps its children out of a page's
 * first frame.
 */

import { type ReactNode, use, useEffect, useState } from 'react';
import { Switch as PlatformSwitch, type SwitchProps as PlatformSwitchProps } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { viewElement } from '@/platform/viewElement';
import { ui } from '@/theme/sizeTokens';
import { ControlLabel } from './controlLabel';

export type SwitchProps = Omit<PlatformSwitchProps, 'trackColor' | 'thumbColor' | 'ios_backgroundColor'>;

const DEFERRED_MS = 10;

/** Without a label of its own, a switch is labelled by the row or field around it. */
export function Switch(props: SwitchProps) {
  const { track, thumb } = useUnistyles().theme.colors.switch;
  const label = use(ControlLabel);
  return (
    <PlatformSwitch
      ref={roundFocusRing}
      accessibilityLabel={label}
      {...props}
      {...inBrowsers(thumb.active)}
      style={[props.disabled && styles.disabled, props.style]}
      trackColor={{ false: track.inactive, true: track.active }}
      thumbColor={thumb.active}
      ios_backgroundColor={track.inactive}
    />
  );
}

/** In browsers the thumb has a second colour, and a click would also press the row around the switch. */
function inBrowsers(activeThumbColor: string) {
  return { activeThumbColor, onClick: (click: { stopPropagation(): void }) => click.stopPropagation() };
}

/** The focus ring takes its shape from the invisible input over which a browser's switch is drawn. */
function roundFocusRing(control: unknown): void {
  const element = viewElement(control);
  if (element) element.style.borderRadius = `${ui.radius.pill}px`;
}

export function Deferred({ enabled = false, children }: { enabled?: boolean; children?: ReactNode }) {
  const [shown, setShown] = useState(enabled);
  useEffect(() => {
    const timer = setTimeout(() => setShown(true), DEFERRED_MS);
    return () => clearTimeout(timer);
  }, []);
  return shown && children;
}

const styles = StyleSheet.create({
  // Phones dim a disabled switch themselves.
  disabled: { _web: { opacity: 0.5 } },
});
