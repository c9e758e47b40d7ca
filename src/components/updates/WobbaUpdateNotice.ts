import { afterFirstScreen } from '@/components/ui/onDemand';

/** Announces an update, if there is one. */
export const WobbaUpdateNotice = afterFirstScreen(
  async () => (await import('./UpdateNoticeCard')).UpdateNoticeCard,
);
