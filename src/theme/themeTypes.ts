/**
 * The tree of looks every screen draws with. Every theme has exactly these tokens, so any of them may be
 * read from any theme. A token's path from the root ("colors.accent.base") is also its name in a user's theme.
 */
export type Theme = {
  dark: boolean;
  colors: ThemeColors;
  fonts: ThemeFonts;
  palette: ThemePalette;
};

export type Appearance = 'light' | 'dark';

export const FONT_CHOICES = ['system', 'plex', 'mono-plex', 'mono-system'] as const;
export type FontChoice = (typeof FONT_CHOICES)[number];

/** Null leaves the choice to the platform. */
export type ThemeFonts = { ui: FontChoice | null; mono: FontChoice | null };

export type ThemeColors = {
  text: string;
  /** Text and outlines of what destroys or has failed. */
  textDestructive: string;
  textSecondary: string;
  textLink: string;
  deleteAction: string;
  /** Critical warnings, and the background of destructive buttons. */
  warningCritical: string;
  warning: string;
  success: string;
  surface: string;
  /** Touch ripple, and the background of secondary buttons. */
  surfaceRipple: string;
  surfacePressed: string;
  surfaceSelected: string;
  /** Laid over a pressed list row. */
  surfacePressedOverlay: string;
  /** One step above `surface`: chips, cards, quiet badges. */
  surfaceHigh: string;
  /** Two steps above `surface`. */
  surfaceHighest: string;
  /** Equals `sidebar.rowHover`. */
  sidebarRowHover: string;
  /** Equals `sidebar.rowSelected`. */
  sidebarRowSelected: string;
  divider: string;
  /** Equals `chat.userBubble`. */
  userMessageBackground: string;
  /** Equals `chat.userBubbleText`. */
  userMessageText: string;
  /** Equals `chat.agentText`. */
  agentMessageText: string;
  /** Equals `chat.eventText`. */
  agentEventText: string;
  syntaxKeyword: string;
  syntaxString: string;
  syntaxComment: string;
  syntaxNumber: string;
  syntaxFunction: string;
  /** Bracket pairs by depth. */
  syntaxBracket1: string;
  syntaxBracket2: string;
  syntaxBracket3: string;
  syntaxBracket4: string;
  syntaxBracket5: string;
  syntaxDefault: string;
  gitBranchText: string;
  gitFileCountText: string;
  gitAddedText: string;
  gitRemovedText: string;
  /** Primary buttons and selected pills; `on` is what stands on the accent, `subtle` a faint wash of it. */
  accent: {
    base: string;
    hover: string;
    pressed: string;
    on: string;
    subtle: string;
  };
  /** What floats over the page. `hud` is the menu over a selected message. */
  overlay: {
    scrim: string;
    focusRing: string;
    glass: string;
    glassBorder: string;
    hud: string;
    hudText: string;
  };
  shadow: {
    color: string;
    opacity: number;
  };
  /** Settings-style pages, and list pages, whose three colours follow the conversation's. */
  groupped: {
    background: string;
    card: string;
    chevron: string;
    sectionTitle: string;
    listPage: string;
    listCard: string;
    listCardRaised: string;
  };
  sidebar: {
    background: string;
    card: string;
    rowHover: string;
    rowSelected: string;
    divider: string;
    sectionTitle: string;
  };
  /** The conversation. `panelLow` carries code blocks and tool cards, `scrim` veils a picture or gradient behind it. */
  chat: {
    backdrop: string;
    scrim: string;
    userBubble: string;
    userBubbleText: string;
    agentText: string;
    eventText: string;
    composerBackground: string;
    panelLow: string;
    panel: string;
  };
  header: {
    background: string;
    tint: string;
  };
  switch: {
    track: { active: string; inactive: string };
    thumb: { active: string; inactive: string };
  };
  /** Floating action button. */
  fab: {
    background: string;
    backgroundPressed: string;
    icon: string;
  };
  /** Radio rings; `active` also marks what is unread. */
  radio: {
    active: string;
    inactive: string;
    dot: string;
  };
  modal: {
    border: string;
  };
  /** Controls drawn without the shared `Button`: composer chips, send and stop, banners. */
  button: {
    primary: { background: string; tint: string; disabled: string };
    secondary: { tint: string };
  };
  input: {
    background: string;
    text: string;
    placeholder: string;
  };
  /** Notice boxes. */
  box: {
    warning: { background: string; border: string; text: string };
    error: { background: string; border: string; text: string };
  };
  /** Connection and activity states, and the badges that count them. */
  status: {
    connected: string;
    connecting: string;
    disconnected: string;
    error: string;
    default: string;
    onError: string;
    neutralBadge: string;
  };
  /** One colour for each permission mode of an agent. */
  permission: {
    default: string;
    acceptEdits: string;
    bypass: string;
    plan: string;
    readOnly: string;
    safeYolo: string;
    yolo: string;
  };
  /** Answers to a permission request. */
  permissionButton: {
    allow: { background: string; text: string };
    deny: { background: string; text: string };
    allowAll: { background: string; text: string };
    inactive: { background: string; border: string; text: string };
    selected: { background: string; border: string; text: string };
  };
  /** File differences; `inline…` marks the changed characters within a line. */
  diff: {
    outline: string;
    success: string;
    error: string;
    addedBg: string;
    addedBorder: string;
    addedText: string;
    removedBg: string;
    removedBorder: string;
    removedText: string;
    contextBg: string;
    contextText: string;
    lineNumberBg: string;
    lineNumberText: string;
    hunkHeaderBg: string;
    hunkHeaderText: string;
    leadingSpaceDot: string;
    inlineAddedBg: string;
    inlineAddedText: string;
    inlineRemovedBg: string;
    inlineRemovedText: string;
  };
  /** Blocks of command output. */
  terminal: {
    background: string;
    border: string;
    prompt: string;
    command: string;
    stdout: string;
    stderr: string;
    error: string;
    emptyOutput: string;
    outputToggle: string;
  };
  /** What words have in place of the tokens of the same name, which are mostly too pale for text. */
  ink: Ink;
};

/** Derived from the other colours (`ink.ts`), so a user's theme doesn't name it. */
export type Ink = Pick<
  ThemeColors,
  | 'textDestructive'
  | 'textLink'
  | 'warningCritical'
  | 'warning'
  | 'success'
  | 'gitAddedText'
  | 'gitRemovedText'
  | 'status'
  | 'permission'
> & {
  accent: { base: string };
  radio: { active: string };
  box: { warning: { text: string }; error: { text: string } };
};

/** Colours of identities and avatars: the same in every theme. */
export type ThemePalette = {
  entity: readonly string[];
  avatarDuo: readonly AvatarDuo[];
  avatarDuoMono: AvatarDuo;
  avatarGradient: readonly string[];
  avatarGradientMono: readonly string[];
};

type AvatarDuo = { tint: string; background: string };
