import { Platform } from 'react-native';
import { useAuth } from '@/auth/AuthContext';
import { useIsTablet } from '@/hooks/useDeviceClass';

/**
 * Whether the sidebar can show the settings. A tablet's is simpler and can't. Without access the window has none, and the
 * few pages that open then need a header with a way back.
 */
export function useSettingsSidebarShell(): boolean {
  const { hasAppAccess } = useAuth();
  return useIsTablet() && hasAppAccess && Platform.OS === 'web';
}
