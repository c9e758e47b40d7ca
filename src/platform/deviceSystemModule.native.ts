import { requireOptionalNativeModule } from 'expo';
import type { DeviceSystemModule } from './deviceSystemModule';

export type * from './deviceSystemModule';

export function deviceSystemModule(): DeviceSystemModule | null {
  return requireOptionalNativeModule<DeviceSystemModule>('DeviceSystemModule');
}
