/** The web views of phones have processes of their own, so none of their pages can freeze the app. */
export const frozeTheApp = (_pageId: string) => false;

export const noteStart = (_pageId: string) => () => {};
