import { useSyncExternalStore } from 'react';
import { apiSocket } from '@/sync/apiSocket';
import type { SocketConnectionDetail } from '@/sync/socket/connectionDetail';

const readDetail = () => apiSocket.getConnectionDetail();

export function useSocketConnectionDetail(): SocketConnectionDetail {
  return useSyncExternalStore(apiSocket.onConnectionDetail, readDetail);
}
