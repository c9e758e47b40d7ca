/*
 * Changes a drawn path's shape directly on the native view, without a React render.
 */
import type { Path } from 'react-native-svg';

export function setPathData(path: Path, d: string): void {
  path.setNativeProps({ d });
}
