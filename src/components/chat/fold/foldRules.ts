/** When content that is too tall folds: by itself at most once, and never against the user's choice. */

export type FoldInputs = {
  initiallyCollapsed: boolean;
  threshold: number;
  /** True if the user folded the content, false if they unfolded it. */
  rememberedChoice?: boolean;
  measuredHeight?: number;
};

export type FoldState = {
  collapsed: boolean;
  /** The toggle is shown, and from then on only the user folds and unfolds. */
  tooTall: boolean;
};

function startsBounded({ initiallyCollapsed, threshold, measuredHeight = 0 }: FoldInputs): boolean {
  return initiallyCollapsed || measuredHeight > threshold;
}

export function initialFoldState(inputs: FoldInputs): FoldState {
  const bounded = startsBounded(inputs);
  const userChose = inputs.rememberedChoice !== undefined;
  return { collapsed: inputs.rememberedChoice ?? bounded, tooTall: bounded || userChose };
}

/**
 * Returns the same object if the height changes nothing. Content that was too tall once stays so, unless it fits at
 * another width: a window may have been turned or widened, or have squeezed the text for a moment while it was resized.
 */
export function observeLayout(
  state: FoldState,
  { threshold, initiallyCollapsed, rememberedChoice }: FoldInputs,
  height: number,
  isAtNewWidth = false,
): FoldState {
  const fits = height <= threshold;
  if (!state.tooTall) return fits ? state : { collapsed: true, tooTall: true };
  const foldedByItself = !initiallyCollapsed && rememberedChoice === undefined;
  return fits && isAtNewWidth && foldedByItself ? { collapsed: false, tooTall: false } : state;
}

export function toggleFold({ collapsed }: FoldState): FoldState {
  return { collapsed: !collapsed, tooTall: true };
}

export function messageDefaultOpen(message: { isThinking?: boolean }): boolean {
  return !message.isThinking;
}
