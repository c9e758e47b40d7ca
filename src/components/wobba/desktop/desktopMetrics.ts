import { isMacTauri } from '@/components/ui/window/hostWindow';

/** On macOS the window's buttons stand above the rail. */
export const WOBBA_ICON_RAIL_WIDTH = isMacTauri() ? 78 : 64;

/** A little lower than the round controls of the glass header. */
export const WOBBA_DESKTOP_PILL_HEIGHT = 36;
