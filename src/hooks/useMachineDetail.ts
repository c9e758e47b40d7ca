import { useLocalSearchParams } from 'expo-router';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { textOf } from '@/utils/json';
import { usePageMachine } from './usePageMachine';
import { type RouteDetail, useRouteDetail } from './useRouteDetail';

/**
 * The machine of a list, and the details that open from it. The URL of the details names their machine, since another
 * one may have details of the same id. Without a name, it means the chosen machine, and never one that stands in for it.
 */
export function useMachineDetail(param: string): { machineId: string | undefined; detail: RouteDetail } {
  const detail = useRouteDetail(param);
  const named = textOf(useLocalSearchParams().machineId);
  const chosen = useWobbaMachineId();
  const machineId = usePageMachine(named || (detail.id ? chosen : undefined));
  const open = (id: string) => detail.open(id, machineId ? { machineId } : undefined);
  return { machineId, detail: { ...detail, open } };
}
