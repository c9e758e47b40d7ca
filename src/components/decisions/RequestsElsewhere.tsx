/** The requests that wait in other conversations of a persona, each of which is answered there. */
import type { OpenRequest } from '@/attention/openRequests';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { requestWords } from '@/components/tools/permission/permissionDetails';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';
import { useRequestsElsewhere } from './useDecisionViews';

export function RequestsElsewhere({ mainThreadId }: { mainThreadId: string }) {
  const requests = useRequestsElsewhere(mainThreadId);
  if (requests.length === 0) return null;
  const { sessions } = storage.getState();
  return (
    <ItemGroup title={t('i18nWobba.pendingCount', { count: requests.length })} testID="requests-elsewhere">
      {requests.map((request) => {
        const session = sessions.get(request.sessionId);
        return (
          <Item
            key={request.request.id}
            title={requestTitle(request)}
            subtitle={session && getSessionName(session)}
            icon={<RowIcon name="help-circle-outline" />}
            onPress={() => openConversation(request.sessionId, { machineId: request.machineId })}
          />
        );
      })}
    </ItemGroup>
  );
}

export function requestTitle({ kind, request, sessionId }: OpenRequest): string {
  switch (kind) {
    case 'permission':
      return requestWords(request, storage.getState().sessions.get(sessionId)?.metadata ?? null).value;
    case 'secret':
      return revealHidden(request.label);
    case 'question':
      return revealHidden(request.questions[0]?.question ?? '');
  }
}
