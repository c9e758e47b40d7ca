/**
 * Divides the window into sidebar, main column, browser pane and context rail. Lengths are in layout units, with the
 * origin at the shell's top left.
 */
import {
  clampDockedBrowserPaneWidth,
  clampSidebarWidth,
  type Density,
  defaultSidebarWidth,
  densityForWidth,
  MAIN_MIN_WIDTH,
  SESSION_CONTEXT_RAIL_MIN_COMPANION_WIDTH,
  SESSION_CONTEXT_RAIL_WIDTH,
  SIDEBAR_COLLAPSE_THRESHOLD,
  SIDEBAR_DEFAULT_WIDTH,
} from './layoutMetrics';

export const LAYOUT_HEADER_HEIGHT = 56;

export type OverlayKind = 'modal' | 'sheet' | 'palette' | 'popover' | 'menu' | 'toast';

/** Always build it with its fields in this order: the layout store compares inputs by their JSON text. */
export type WindowLayoutInput = {
  viewport: {
    /** In window units, as is the height. */
    width: number;
    height: number;
    /** Window units for each layout unit. */
    scale: number;
    /** In layout units; null until the shell has been measured. */
    shellWidth: number | null;
  };
  /** "mac" and "windows" are the desktop host on these systems. Only there is a browser pane. */
  platform: string;
  formFactor: 'phone' | 'tablet' | 'desktop';
  /** Whether the user is signed in or in local mode. */
  hasAppAccess: boolean;
  intent: {
    sidebar: { mode: 'auto' | 'rail' | 'hidden'; width: number | null; railWidth: number };
    pane: { open: boolean; width: number; presentation: 'dock' | 'overlay'; userOpened: boolean };
    contextRailHidden: boolean;
  };
  /** The screen in front, and the features that its header can show. */
  context: {
    kind: 'normal' | 'thread' | 'wobba';
    /** Whether its conversation runs on this computer. */
    local: boolean;
    hasCall: boolean;
    hasMemory: boolean;
    pendingInHeader: boolean;
    hasSearch: boolean;
    split: boolean;
  };
  /** The widths while the user drags an edge; otherwise null. */
  drag: { sidebarWidth: number | null; paneWidth: number | null };
  paneAnim: 'none' | 'opening' | 'closing';
  overlays: readonly OverlayKind[];
};

export type LayoutRect = { x: number; y: number; width: number; height: number };

const HEADER_BUTTONS = ['pending', 'paneToggle', 'memory', 'call', 'threads', 'search'] as const;
export type HeaderButton = (typeof HEADER_BUTTONS)[number];

export type WindowLayout = {
  shell: { width: number; height: number };
  rects: {
    sidebar: LayoutRect;
    /** Includes the context rail. */
    main: LayoutRect;
    pane: LayoutRect;
    contextRail: LayoutRect;
    header: LayoutRect;
  };
  sidebar: {
    mode: 'docked' | 'rail' | 'drawer' | 'hidden';
    /** Whether it has a column of its own, which is `width` wide. */
    docked: boolean;
    width: number;
    /** Whether a floating button must open it as a drawer. */
    showToggle: boolean;
  };
  pane: {
    presentation: 'dock' | 'overlay' | 'none';
    visible: boolean;
    reservesColumn: boolean;
    width: number;
  };
  split: boolean;
  /** Density of the main column. */
  density: Density;
  visibleButtons: readonly HeaderButton[];
  headerArrangement: 'pill' | 'row';
  /**
   * The areas for overlays: the whole window, and the visible part of the main column for those that are
   * anchored there.
   */
  overlay: { window: LayoutRect; anchored: LayoutRect };
  nativePane: { mode: 'live' | 'frozen' | 'parked' };
};

export function computeLayout(input: WindowLayoutInput): WindowLayout {
  const { viewport, formFactor, context } = input;
  const scale = viewport.scale > 0 ? viewport.scale : 1;
  const width = Math.max(0, viewport.shellWidth ?? viewport.width / scale);
  const height = Math.max(0, viewport.height / scale);
  const column = (x: number, columnWidth: number): LayoutRect => ({ x, y: 0, width: columnWidth, height });

  const pane = placePane(input, width);
  const paneRect = column(width - pane.width, pane.width);
  const besidePane = pane.reservesColumn ? paneRect.x : width;
  const sidebar = placeSidebar(input, width, besidePane);
  const main = column(sidebar.width, Math.max(0, besidePane - sidebar.width));
  const mainEnd = main.x + main.width;
  const contextRailWidth = widthOfContextRail(input, main.width);
  const density = densityForMainWidth(main.width, formFactor);
  const anchoredEnd = Math.min(mainEnd, paneRect.x);

  return {
    shell: { width, height },
    rects: {
      sidebar: column(0, sidebar.width),
      main,
      pane: paneRect,
      contextRail: column(mainEnd - contextRailWidth, contextRailWidth),
      header: { ...main, height: Math.min(LAYOUT_HEADER_HEIGHT, height) },
    },
    sidebar,
    pane,
    split: formFactor !== 'phone',
    density,
    visibleButtons: headerButtonsFor(context),
    headerArrangement: headerArrangementFor(density, context.split),
    overlay: { window: column(0, width), anchored: column(main.x, Math.max(0, anchoredEnd - main.x)) },
    nativePane: { mode: nativePaneMode(input, pane.visible) },
  };
}

export function densityForMainWidth(width: number, formFactor: WindowLayoutInput['formFactor']): Density {
  const density = densityForWidth(width);
  return formFactor === 'phone' && density === 'wide' ? 'regular' : density;
}

export function headerButtonsFor(context: WindowLayoutInput['context']): HeaderButton[] {
  const { kind, split } = context;
  const isWobba = kind === 'wobba';
  const shown: Record<HeaderButton, boolean> = {
    pending: isWobba && context.pendingInHeader,
    paneToggle: context.local && split,
    memory: kind !== 'normal' && context.hasMemory,
    call: isWobba && context.hasCall,
    threads: isWobba && split,
    search: isWobba && !split && context.hasSearch,
  };
  return HEADER_BUTTONS.filter((button) => shown[button]);
}

export function headerArrangementFor(density: Density, split: boolean): 'pill' | 'row' {
  return split && density === 'wide' ? 'row' : 'pill';
}

/** Window overlays cover everything, including the browser pane. The others stay within the main column. */
export function isWindowOverlay(kind: OverlayKind): boolean {
  return kind === 'modal' || kind === 'sheet' || kind === 'palette';
}

export function overlayFrameFor(layout: WindowLayout, kind: OverlayKind): LayoutRect {
  return isWindowOverlay(kind) ? layout.overlay.window : layout.overlay.anchored;
}

/** The widths that the shell gives to its drawer and columns. */
export function shellSizing({ sidebar, pane, rects }: WindowLayout) {
  return {
    showPermanentDrawer: sidebar.docked,
    drawerWidth: sidebar.docked ? sidebar.width : SIDEBAR_DEFAULT_WIDTH,
    paneColumnWidth: pane.width,
    reservePaneColumn: pane.reservesColumn,
    contentColumnWidth: Math.max(MAIN_MIN_WIDTH, rects.main.width),
  };
}

function placePane(input: WindowLayoutInput, shellWidth: number): WindowLayout['pane'] {
  const { platform, formFactor, intent, drag, paneAnim } = input;
  const hasPane = formFactor === 'desktop' && (platform === 'mac' || platform === 'windows');
  // A pane that slides out is laid out until it has gone.
  if (!hasPane || !(intent.pane.open || paneAnim === 'closing')) {
    return { presentation: 'none', visible: false, reservesColumn: false, width: 0 };
  }
  const width = clampDockedBrowserPaneWidth(drag.paneWidth ?? intent.pane.width, shellWidth);
  const reservesColumn = intent.pane.presentation === 'dock' && shellWidth - width >= MAIN_MIN_WIDTH;
  return {
    presentation: reservesColumn ? 'dock' : 'overlay',
    visible: true,
    reservesColumn,
    width: Math.min(width, shellWidth),
  };
}

function placeSidebar(
  { hasAppAccess, formFactor, intent, context, drag }: WindowLayoutInput,
  shellWidth: number,
  available: number,
): WindowLayout['sidebar'] {
  const { mode, width: storedWidth, railWidth } = intent.sidebar;
  const hasSidebar = hasAppAccess && formFactor !== 'phone';
  const wantedWidth =
    mode === 'rail'
      ? railWidth
      : clampSidebarWidth(drag.sidebarWidth ?? storedWidth ?? defaultSidebarWidth(shellWidth), shellWidth);
  const width =
    hasSidebar && mode !== 'hidden' && available >= SIDEBAR_COLLAPSE_THRESHOLD
      ? Math.max(0, Math.min(wantedWidth, available - MAIN_MIN_WIDTH))
      : 0;
  if (width > 0) return { mode: mode === 'rail' ? 'rail' : 'docked', docked: true, width, showToggle: false };
  return {
    mode: mode === 'hidden' ? 'hidden' : 'drawer',
    docked: false,
    width: 0,
    showToggle: hasSidebar && context.kind !== 'thread',
  };
}

function widthOfContextRail({ formFactor, intent, context }: WindowLayoutInput, mainWidth: number): number {
  const shown =
    formFactor !== 'phone' &&
    !intent.contextRailHidden &&
    context.kind !== 'wobba' &&
    mainWidth - SESSION_CONTEXT_RAIL_WIDTH >= SESSION_CONTEXT_RAIL_MIN_COMPANION_WIDTH;
  return shown ? SESSION_CONTEXT_RAIL_WIDTH : 0;
}

function nativePaneMode(
  { overlays, paneAnim }: WindowLayoutInput,
  visible: boolean,
): WindowLayout['nativePane']['mode'] {
  if (!visible || paneAnim === 'opening') return 'parked';
  return overlays.some(isWindowOverlay) ? 'frozen' : 'live';
}
