import { Fragment } from 'react';

/** Stands in for the router's `Head` in the finished web build: the app writes the document's title itself. */
export const Head = { Provider: Fragment };
