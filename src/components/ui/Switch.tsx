/** The platform's on/off switch in the theme's colours, and the short delay that spares a page's first frame. */

import { type ReactNode, use, useEffect, useState } from 'react';
import { Switch as PlatformSwitch, type SwitchProps as PlatformSwitchProps } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { viewElement } from '@/platform/viewElement';
import { ui } from '@/theme/sizeTokens';
import { ControlLabel } from './controlLabel';

export type SwitchProps = Omit<PlatformSwitchProps, 'trackColor' | 'thumbColor' | 'ios_backgroundColor'>;

const DEFERRED_MS = 10;

/** Takes its name from the row or field it stands in, where it is given none. */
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

/** There the thumb has a second colour, and a click would go on to the row around the switch. */
function inBrowsers(activeThumbColor: string) {
  return { activeThumbColor, onClick: (click: { stopPropagation(): void }) => click.stopPropagation() };
}

/** The focus ring follows the shape of the input that a browser's switch is drawn over. */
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
  // Phones dim a switch by themselves.
  disabled: { _web: { opacity: 0.5 } },
});
