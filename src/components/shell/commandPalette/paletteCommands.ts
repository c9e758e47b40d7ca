/** The commands of the command palette. */
import { router } from 'expo-router';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { notePlace } from '@/components/navigation/notePlace';
import { leaveToRootConversation } from '@/components/navigation/useNavigateToSession';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { Modal } from '@/modal';
import { getSessionName } from '@/sync/session/sessionPresentation';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { quickCreateSession } from '../home/quickCreateSession';
import type { PaletteCommand } from './paletteFilter';

const RECENT_SESSIONS_MAX = 5;
/**
 * A session `abcdefgh` without a name is listed by `abcdef`.
 */
const SHORT_ID_CHARS = 6;

/**
 * The order of this array is what the user sees: the filter lists groups by their first command
 * and keeps the order within them. Account and device linking therefore join Settings under the
 * same heading.
 */
export function buildPaletteCommands(app: {
  /**
   * Read once, so an iterator such as `Map.values()` will do.
   */
  sessions: Iterable<Session>;
  signedIn: boolean;
  openSession(sessionId: string): void;
  logout(): Promise<void>;
}): PaletteCommand[] {
  // Returns an empty array when signed out, so that spreading the result adds nothing.
  const whenSignedIn = (...commands: PaletteCommand[]) => (app.signedIn ? commands : []);
  return [
    {
      id: 'new-session',
      title: t('commandPalette.newSession'),
      subtitle: t('commandPalette.newSessionHint'),
      icon: 'add-circle-outline',
      category: t('commandPalette.sessions'),
      shortcut: '⌘N',
      action: startNewSession,
    },
    {
      id: 'sessions',
      title: t('commandPalette.allSessions'),
      subtitle: t('commandPalette.allSessionsHint'),
      icon: 'chatbubbles-outline',
      category: t('commandPalette.sessions'),
      // The layout is asked for when the command runs, since the window may have changed after the
      // commands were built.
      action: () => leaveToRootConversation(router, isSplitShellNow()),
    },
    {
      id: 'settings',
      title: t('settings.title'),
      subtitle: t('commandPalette.settingsHint'),
      icon: 'settings-outline',
      category: t('commandPalette.navigation'),
      shortcut: '⌘,',
      action: () => router.push('/settings'),
    },
    ...whenSignedIn(
      {
        id: 'account',
        title: t('settings.account'),
        subtitle: t('commandPalette.accountHint'),
        icon: 'person-circle-outline',
        category: t('commandPalette.navigation'),
        action: () => navigateToSettings('account'),
      },
      {
        id: 'connect',
        title: t('commandPalette.connectDevice'),
        subtitle: t('commandPalette.connectDeviceHint'),
        icon: 'link-outline',
        category: t('commandPalette.navigation'),
        action: () => router.push('/terminal/connect'),
      },
    ),
    ...recentPaletteSessions(app.sessions).map((session) => sessionCommand(session, app.openSession)),
    ...whenSignedIn({
      id: 'sign-out',
      title: t('common.logout'),
      subtitle: t('commandPalette.signOutHint'),
      icon: 'log-out-outline',
      category: t('commandPalette.system'),
      // The failure must be caught here, because the palette doesn't await the action and the
      // rejection would go unhandled.
      action: () => app.logout().catch((error) => Modal.alert(t('common.error'), failureText(error))),
    }),
  ];
}

/** Returns the sessions in which the user has written most recently. */
function recentPaletteSessions(sessions: Iterable<Session>): Session[] {
  // An agent's work doesn't lift a session in which the user has written. Only a session without
  // such a time is placed by its last update.
  const usedAt = (session: Session) => session.lastUserMessageAt ?? session.updatedAt;
  // The spread makes a new array, so sorting in place leaves the caller's collection alone. With
  // fewer than five sessions, all are returned.
  return [...sessions].sort((a, b) => usedAt(b) - usedAt(a)).slice(0, RECENT_SESSIONS_MAX);
}

/**
 * The id's prefix keeps sessions apart from fixed commands such as `settings`. A missing or empty
 * name gives way to the shortened id, and a missing or empty path to a general hint.
 */
function sessionCommand(session: Session, open: (sessionId: string) => void): PaletteCommand {
  const { id, metadata } = session;
  return {
    id: `session-${id}`,
    title: metadata?.name
      ? getSessionName(session)
      : t('commandPalette.sessionName', { id: id.slice(0, SHORT_ID_CHARS) }),
    subtitle: metadata?.path || t('commandPalette.switchSession'),
    icon: 'time-outline',
    category: t('commandPalette.recentSessions'),
    action: () => open(id),
  };
}

/**
 * Handles its expected failures itself, as nobody waits for the result. A cancelled start ends
 * silently, and any other failure shows its error.
 */
async function startNewSession(): Promise<void> {
  // The place is noted before the wait and checked after it. If the user has moved on meanwhile,
  // the session exists but isn't opened over what they are looking at.
  const isHere = notePlace();
  const result = await quickCreateSession({ vendor: 'norvo' });
  if (result.ok) {
    if (isHere()) openConversation(result.sessionId);
  } else if (!result.cancelled) Modal.alert(t('common.error'), result.error);
}
