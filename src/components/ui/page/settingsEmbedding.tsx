/** Tells a settings page that its title already stands above it, drawn by the settings window around it. */
import { createContext, type ReactNode, use } from 'react';

const Embedded = createContext(false);

export function SettingsDetailEmbeddedProvider({ children }: { children: ReactNode }) {
  return <Embedded value={true}>{children}</Embedded>;
}

export function useSettingsDetailEmbedded(): boolean {
  return use(Embedded);
}
