import { useLocalSearchParams } from 'expo-router';
import { MissingSessionState } from '@/components/navigation/missing/MissingSessionState';
import { useMissingSessionResolver } from '@/components/navigation/missing/useMissingSessionResolver';
import { useSession } from '@/sync/store/sessionHooks';
import { SessionProducts } from './SessionProducts';

export function SessionProductsScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const session = useSession(id);
  const { view, retry } = useMissingSessionResolver(id, session);
  if (!session) return <MissingSessionState view={view} onRetry={retry} />;
  return <SessionProducts sessionId={id} machineId={session.metadata?.machineId ?? ''} />;
}
