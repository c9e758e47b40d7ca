/** Opens the detail panel from a conversation's page, and follows the panel's events. */
import { router } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { Keyboard } from 'react-native';
import { useReleaseWhenClosed, useTaskLandingHost } from '@/attention/useTaskLandingHost';
import { type DetailsParams, detailsHref, type ProgressViewMode } from '../detail/detailRoutes';
import type { DetailFocus, DetailSection } from '../detail/detailSections';
import { onDetailsEvent, showInOpenDetails } from '../detail/detailsEvents';

type DetailsTarget = { section?: DetailSection; focus?: DetailFocus; viewMode?: ProgressViewMode };

export type PageDetails = {
  isOpen: boolean;
  open: (target?: DetailsTarget, options?: { dismissKeyboard?: boolean }) => void;
};

export function usePageDetails({
  sessionId,
  machineId,
  takesLandings,
}: {
  sessionId: string;
  machineId: string | undefined;
  /** Whether the panel can show the card of a tapped notification. */
  takesLandings: boolean;
}): PageDetails {
  const [isOpen, setOpen] = useState(false);
  const { landing, release } = useTaskLandingHost(
    sessionId,
    takesLandings,
    () => {},
    () => {
      if (isOpen && router.canGoBack()) router.back();
    },
  );
  useReleaseWhenClosed(isOpen, release);

  const openPanel = (target: DetailsParams) => {
    // In a wide window, the panel may already be open beside the conversation.
    if (isOpen) showInOpenDetails(sessionId, target);
    else router.push(detailsHref(sessionId, { machineId, ...target }));
  };
  const show = useEffectEvent((claimed: NonNullable<typeof landing>) =>
    openPanel({ section: 'progress', landing: claimed }),
  );
  useEffect(() => {
    if (landing) show(landing);
  }, [landing]);

  const handleEvent = useEffectEvent((kind: 'opened' | 'closed' | 'navigate') => {
    // The user has moved on, so the notification's card must not open any more.
    if (kind === 'navigate') release();
    else setOpen(kind === 'opened');
  });
  useEffect(
    () => onDetailsEvent((event) => event.sessionId === sessionId && handleEvent(event.kind)),
    [sessionId],
  );

  const open: PageDetails['open'] = (target = {}, { dismissKeyboard = false } = {}) => {
    if (dismissKeyboard) Keyboard.dismiss();
    release();
    openPanel(target);
  };
  return { isOpen, open };
}
