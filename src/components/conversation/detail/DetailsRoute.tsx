import { router, useLocalSearchParams, useNavigation, useRoute } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { useLeavePage } from '@/components/navigation/navActions';
import { t } from '@/text';
import { NavSheetFrame } from '../routes/NavSheetFrame';
import { ConversationDetail } from './ConversationDetail';
import { type DetailsParams, parseDetailsParams } from './detailRoutes';
import { emitDetailsEvent, onDetailsRequest } from './detailsEvents';

export function DetailsRoute() {
  const params = useLocalSearchParams<{ id: string }>();
  const { id } = params;
  const [request, setRequest] = useState<{ visit: number; target: DetailsParams | null }>({
    visit: 0,
    target: null,
  });
  const opened = parseDetailsParams(params);
  const { section, focus, viewMode, landing } = request.target ?? opened;
  const conversation = { pathname: '/session/[id]', params: { id } } as const;
  const close = useLeavePage(conversation);

  useEffect(() => {
    emitDetailsEvent({ kind: 'opened', sessionId: id });
    return () => emitDetailsEvent({ kind: 'closed', sessionId: id });
  }, [id]);

  const navigation = useNavigation();
  const { key } = useRoute();
  const show = useEffectEvent((target: DetailsParams) => {
    setRequest({ visit: request.visit + 1, target });
    const routes = navigation.getState()?.routes ?? [];
    const above = routes.length - 1 - routes.findIndex((route) => route.key === key);
    if (above > 0) router.dismiss(above);
  });
  useEffect(() => onDetailsRequest(id, (target) => show(target)), [id]);

  return (
    <NavSheetFrame
      kind="panel"
      label={t('i18nFinal.accountDetails')}
      fallback={conversation}
      testID="conversation-details"
    >
      <ConversationDetail
        key={id}
        sessionId={id}
        machineId={opened.machineId}
        visit={request.visit}
        initialSection={section}
        initialFocus={focus}
        initialProgressViewMode={viewMode}
        initialTaskLanding={landing}
        onClose={close}
      />
    </NavSheetFrame>
  );
}
