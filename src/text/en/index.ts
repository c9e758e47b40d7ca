/** The English texts, by which those of every other language are typed. */
import { joinTables } from '../textTable';
import { first } from './first';
import { home } from './home';
import { pages } from './pages';

export const en = joinTables(joinTables(first, home), pages);
