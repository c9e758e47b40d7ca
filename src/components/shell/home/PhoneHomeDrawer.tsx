import { createContext, type ReactNode, useState } from 'react';
import { WobbaSidebar } from '../sidebar/WobbaSidebar';
import { PushDrawer } from './PushDrawer';

/** Opens the drawer around the caller; null if there is none. */
export const PhoneHomeDrawerContext = createContext<(() => void) | null>(null);

/** The phone's drawer with the list of personas. It closes when `shows`, the content of the page, changes. */
export function PhoneHomeDrawer({ shows, children }: { shows: string; children: ReactNode }) {
  const [state, setState] = useState({ shows, open: false });
  if (state.shows !== shows) setState({ shows, open: false });
  const setOpen = (open: boolean) => setState((current) => ({ ...current, open }));
  return (
    <PhoneHomeDrawerContext value={() => setOpen(true)}>
      <PushDrawer
        open={state.open}
        onOpenChange={setOpen}
        drawer={<WobbaSidebar inDrawer onNavigate={() => setOpen(false)} />}
      >
        {children}
      </PushDrawer>
    </PhoneHomeDrawerContext>
  );
}
