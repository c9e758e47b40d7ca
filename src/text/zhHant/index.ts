/** The Traditional Chinese texts. What they lack shows in English. */
import { machines } from './machines';
import { modelSettings } from './modelSettings';

export const zhHant = { ...machines, ...modelSettings };
