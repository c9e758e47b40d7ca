/** Shows the palette with the app's commands as a dialog. */
import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { logoutWithoutLoss } from '@/components/account/confirmLogout';
import { useNavigateToSession } from '@/components/navigation/useNavigateToSession';
import { Modal } from '@/modal';
import { registerCustomFrame } from '@/modal/customFrames';
import { storage } from '@/sync/store/storage';
import { CommandPalette } from './CommandPalette';
import { CommandPaletteModal } from './CommandPaletteModal';
import { buildPaletteCommands } from './paletteCommands';

let closeShown: (() => void) | null = null;

registerCustomFrame(AppCommandPalette, CommandPaletteModal);

export function toggleCommandPalette(): void {
  if (closeShown) closeShown();
  else Modal.show({ component: AppCommandPalette, props: {} });
}

function AppCommandPalette({ onClose }: { onClose: () => void }) {
  const { credentials, hasAppAccess, logout } = useAuth();
  const openSession = useNavigateToSession();
  // The commands are built once: if rows moved while an agent works, another one would be selected.
  const [commands] = useState(() =>
    buildPaletteCommands({
      // Those of an expired sign-in are still in memory.
      sessions: hasAppAccess ? storage.getState().sessions.values() : [],
      signedIn: Boolean(credentials?.accessToken.trim()),
      openSession,
      logout: () => logoutWithoutLoss(logout),
    }),
  );

  const close = useEffectEvent(onClose);
  useEffect(() => {
    closeShown = () => close();
    return () => {
      closeShown = null;
    };
  }, []);

  return <CommandPalette commands={commands} onClose={onClose} />;
}
