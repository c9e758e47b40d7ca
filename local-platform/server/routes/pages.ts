/** The server's own pages to which the sign-in forms link. */
import { htmlPage } from '../htmlPage';
import type { Route } from '../http';

const PAGES = [
  {
    path: '/reset-password',
    title: 'Reset your password',
    text: 'No email leaves this computer. The platform prints the password of its ready-made account when it starts.',
  },
  {
    path: '/terms',
    title: 'Terms of Service',
    text: 'This platform is there to try the app. It has no terms.',
  },
  { path: '/privacy', title: 'Privacy Policy', text: 'Everything that you enter stays on this computer.' },
];

/**
 * Each entry of PAGES becomes one public route, so a new page needs nothing but an entry.
 */
export const pageRoutes: Route[] = PAGES.map(({ path, title, text }) => ({
  method: 'GET',
  path,
  // The text goes into the HTML as it stands, so a `<` or `&` in PAGES would be read as markup.
  open: () => htmlPage(title, `<p>${text}</p>`),
}));
