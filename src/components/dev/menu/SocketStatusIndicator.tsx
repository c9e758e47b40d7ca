/** An icon for the status of the connection to the server. */
import { useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { useSocketStatus } from '@/sync/store/settingsHooks';
import { devColors } from '../devColors';

const MARK_SIZE = 22;

/**
 * Reads the status itself, so the menu can place it without props.
 */
export function SocketStatusIndicator() {
  const { status } = useSocketStatus();
  const { textSecondary } = useUnistyles().theme.colors;
  switch (status) {
    case 'connected':
      return <Icon name="checkmark-circle" size={MARK_SIZE} color={devColors.green} />;
    case 'connecting':
      return <ActivityIndicator size="small" color={textSecondary} />;
    case 'error':
      return <Icon name="close-circle" size={MARK_SIZE} color={devColors.red} />;
    // Shares its glyph with the error case. Only the colour, orange instead of red, tells a lost
    // connection from a failed one.
    case 'disconnected':
      return <Icon name="close-circle" size={MARK_SIZE} color={devColors.orange} />;
    // Covers a status outside the four above, so the row still gets an icon.
    default:
      return <Icon name="help-circle" size={MARK_SIZE} color={devColors.grey} />;
  }
}
