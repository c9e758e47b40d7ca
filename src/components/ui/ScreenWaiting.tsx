import { useFirstScreenWaits } from '@/hooks/useFirstScreenWaits';
import { CenteredNotice } from './CenteredNotice';

/**
 * The spinner of a screen whose content is loading. At a start, whatever belongs to no screen loads only
 * after that.
 */
export function ScreenWaiting(props: { hint?: string; testID?: string }) {
  useFirstScreenWaits();
  return <CenteredNotice {...props} />;
}
