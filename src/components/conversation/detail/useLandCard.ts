import { router } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useTaskLandingStore } from '@/attention/taskLanding';
import { landingStack } from '@/sync/tasks/taskDetail';
import type { WobbaWorkItemsResponse } from '@/sync/tasks/workItemRecords';
import { cardHref, type DetailsLanding, taskHref } from './detailRoutes';

/**
 * Opens the card of a tapped notification within its task, once the tasks have loaded. Each notification opens its card
 * only once.
 */
export function useLandCard(
  sessionId: string,
  landing: DetailsLanding | undefined,
  tasks: WobbaWorkItemsResponse | null,
): void {
  const handled = useRef<number | null>(null);
  const { id, cardId } = landing ?? {};
  useEffect(() => {
    if (!id || !cardId || !tasks || handled.current === id) return;
    handled.current = id;
    if (!useTaskLandingStore.getState().landed(id)) return;
    const task = landingStack(tasks, cardId)?.[0];
    router.push(task ? taskHref(sessionId, task.taskId) : cardHref(sessionId, cardId));
  }, [sessionId, id, cardId, tasks]);
}
