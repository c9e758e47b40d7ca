import type { Path } from 'react-native-svg';

/** Gives a drawn path another shape, past React. In browsers the library reads the change from `style`. */
export function setPathData(path: Path, d: string): void {
  const change = { d, style: { d } };
  path.setNativeProps(change);
}
