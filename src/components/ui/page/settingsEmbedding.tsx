/** Whether the settings window already shows the page's title above it. */
import { createContext, type ReactNode, use } from 'react';

const Embedded = createContext(false);

export function SettingsDetailEmbeddedProvider({
  embedded = true,
  children,
}: {
  embedded?: boolean;
  children: ReactNode;
}) {
  return <Embedded value={embedded}>{children}</Embedded>;
}

export function useSettingsDetailEmbedded(): boolean {
  return use(Embedded);
}
