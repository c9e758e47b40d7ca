/*
 * Draws the logo as a single path in one colour, where the even-odd fill rule leaves the eyes as
 * holes that show the background.
 */
import Svg, { Path } from 'react-native-svg';

/** A rounded square with two eyes. */
const LOGO =
  'M8 1h8a7 7 0 0 1 7 7v8a7 7 0 0 1-7 7H8a7 7 0 0 1-7-7V8a7 7 0 0 1 7-7z' +
  'M7.5 9.5v3a1.5 1.5 0 0 0 3 0v-3a1.5 1.5 0 0 0-3 0zM13.5 9.5v3a1.5 1.5 0 0 0 3 0v-3a1.5 1.5 0 0 0-3 0z';

export function ProductLogo({ size, color }: { size: number; color: string }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
      <Path d={LOGO} fill={color} fillRule="evenodd" />
    </Svg>
  );
}
