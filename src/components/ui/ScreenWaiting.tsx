import { useFirstScreenWaits } from '@/hooks/useFirstScreenWaits';
import { CenteredNotice } from './CenteredNotice';

/** The spinner of a screen whose content is on its way. At a start, what belongs to no screen loads only after it. */
export function ScreenWaiting(props: { hint?: string; testID?: string }) {
  useFirstScreenWaits();
  return <CenteredNotice {...props} />;
}
