/**
 * Marks a view whose background is what it shows, such as a colour to choose. By this mark, `public/index.html` keeps it
 * where the user's own colours replace those of pages.
 */
export const OWN_COLOR: object = { dataSet: { ownColor: '' } };
