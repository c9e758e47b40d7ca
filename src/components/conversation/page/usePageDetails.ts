/** The ways from a conversation's page to its detail panel, and what the page hears back from it. */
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
  /** A tapped notification may have its card shown in the panel. */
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
    // Beside the conversation it may be open already.
    if (isOpen) showInOpenDetails(sessionId, target);
    else router.push(detailsHref(sessionId, { machineId, ...target }));
  };
  const show = useEffectEvent((claimed: NonNullable<typeof landing>) =>
    openPanel({ section: 'progress', landing: claimed }),
  );
  useEffect(() => {
    if (landing) show(landing);
  }, [landing]);

  const hear = useEffectEvent((kind: 'opened' | 'closed' | 'navigate') => {
    // The user has gone on by themselves.
    if (kind === 'navigate') release();
    else setOpen(kind === 'opened');
  });
  useEffect(() => onDetailsEvent((event) => event.sessionId === sessionId && hear(event.kind)), [sessionId]);

  const open: PageDetails['open'] = (target = {}, { dismissKeyboard = false } = {}) => {
    if (dismissKeyboard) Keyboard.dismiss();
    release();
    openPanel(target);
  };
  return { isOpen, open };
}
