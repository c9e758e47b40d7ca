import { isMacTauri } from '@/components/ui/window/hostWindow';
import { ui } from '@/theme/sizeTokens';
import { GLASS_CONTROL_SIZE } from '../glassMetrics';

/** On macOS the window's buttons lie above the rail, and extend over the panel. */
export const WOBBA_ICON_RAIL_WIDTH = isMacTauri() ? 78 : 64;
export const RAIL_TOP_INSET = isMacTauri() ? 44 : ui.space[3];
export const PANEL_TOP_INSET = isMacTauri() ? 36 : ui.space[3];

/** Slightly lower than the round controls of the glass header. */
export const WOBBA_DESKTOP_PILL_HEIGHT = GLASS_CONTROL_SIZE - 4;
