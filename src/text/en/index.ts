/** The English texts, by which those of every other language are typed. */
import { first } from './first';
import { home } from './home';
import { pages } from './pages';

export const en = { ...first, ...home, ...pages };
