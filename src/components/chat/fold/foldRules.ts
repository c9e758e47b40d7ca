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

/** Returns the same object if the height changes nothing. Content that was too tall once stays so. */
export function observeLayout(state: FoldState, threshold: number, height: number): FoldState {
  return state.tooTall || height <= threshold ? state : { collapsed: true, tooTall: true };
}

export function toggleFold({ collapsed }: FoldState): FoldState {
  return { collapsed: !collapsed, tooTall: true };
}

export function messageDefaultOpen(message: { isThinking?: boolean }): boolean {
  return !message.isThinking;
}
