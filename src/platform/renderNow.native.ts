/** Phones have no event that needs it. */
export const renderNow = (update: () => void): void => update();
