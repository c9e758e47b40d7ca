import { useRef } from 'react';
import { type LocalFileActions, localFileActions, NO_LOCAL_FILE_ACTIONS } from '@/platform/localFileActions';
import {
  applyCachedOpenWithIcons,
  logArtifactOpen,
  type OpenWithApplication,
  prefetchOpenWithIcons,
} from '@/platform/openWith';
import { errorText } from '@/utils/errorText';
import { buildLocalFileMenuEntries } from './localFileMenu';

export type LocalFileMenuOptions = {
  target: string;
  /** The file lies on this device. */
  canUseLocalFilesystem: boolean;
  onPreview: (path: string) => void;
  /** Names the kind of card in the log. */
  reason: string;
};

/** The menu of one file's card. */
export function useLocalFileMenu({ target, canUseLocalFilesystem, onPreview, reason }: LocalFileMenuOptions) {
  const isLocal = canUseLocalFilesystem && !/^https?:\/\//i.test(target);
  const actions = isLocal ? localFileActions() : NO_LOCAL_FILE_ACTIONS;
  const { applications, prefetchApplications } = useOpenWithApplications(target, actions, reason);
  return {
    kind: actions.kind,
    nativeAllowed: actions.kind !== 'none',
    buildEntries: () =>
      buildLocalFileMenuEntries({ target, onPreview, applications: applications() }, actions),
    prefetchApplications,
  };
}

/** The applications that can open a file of this computer, as far as they are known. */
export function useOpenWithApplications(target: string, actions: LocalFileActions, reason: string) {
  /** The latest request. Its answer is written into its own record, and so never shows for a later target. */
  const latest = useRef<{ target: string; applications: readonly OpenWithApplication[] } | null>(null);
  return {
    applications: () => (latest.current?.target === target ? latest.current.applications : []),

    /** Call this when the pointer comes near: the system's menu can't grow once it is open. */
    prefetchApplications: () => {
      if (actions.kind !== 'desktop' || latest.current?.target === target) return;
      const request: NonNullable<typeof latest.current> = { target, applications: [] };
      latest.current = request;
      actions.listApplications(target, reason).then(
        async (applications) => {
          // A menu that opens before the icons have come offers the applications without them.
          request.applications = applications;
          await prefetchOpenWithIcons(applications, reason);
          request.applications = applyCachedOpenWithIcons(applications);
        },
        (error: unknown) => {
          logArtifactOpen(
            `open-with list failed reason=${reason} target=${target}: ${errorText(error)}`,
            'error',
          );
          if (latest.current === request) latest.current = null;
        },
      );
    },
  };
}
