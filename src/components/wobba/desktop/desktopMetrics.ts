import { isMacTauri } from '@/components/ui/window/hostWindow';

/** On macOS the window's buttons stand above the rail. */
export const WOBBA_ICON_RAIL_WIDTH = isMacTauri() ? 78 : 64;
