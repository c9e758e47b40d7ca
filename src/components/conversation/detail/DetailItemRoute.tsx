/** The sheet that shows an entry of a persona's activity, or a page of its memory. */
import { useLocalSearchParams } from 'expo-router';
import { useDismissPanels, useNavBack } from '@/components/navigation/navActions';
import { onDemand } from '@/components/ui/onDemand';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useSession } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { NavSheetFrame } from '../routes/NavSheetFrame';
import { readDetailItem } from './detailRoutes';

const ActivityDetail = onDemand(async () => (await import('../activity/ActivityDetail')).ActivityDetail);
const TopicDetail = onDemand(async () => (await import('../memory/TopicDetail')).TopicDetail);

export function DetailItemRoute() {
  const { id, item } = useLocalSearchParams<{ id: string; item?: string }>();
  const shown = readDetailItem(item);
  const wobba = useWobbaForMainThread(id);
  const machineId = useSession(id)?.metadata?.machineId ?? '';
  const close = useNavBack();
  const dismissPanels = useDismissPanels();
  const title = shown?.kind === 'topic' ? shown.topic.title : shown?.item.title;
  return (
    <NavSheetFrame kind="sheet" label={title || t('i18nFinal.thread')} testID="detail-item">
      {wobba && shown?.kind === 'activity' && (
        <ActivityDetail item={shown.item} wobbaId={wobba.id} onClose={close} onOpenThread={dismissPanels} />
      )}
      {wobba && shown?.kind === 'topic' && (
        <TopicDetail topic={shown.topic} machineId={machineId} projectDir={wobba.workdir} onClose={close} />
      )}
    </NavSheetFrame>
  );
}
