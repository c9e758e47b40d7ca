/** The Simplified Chinese texts. What they lack shows in English. */
import { machines } from './machines';
import { modelSettings } from './modelSettings';
import { settings } from './settings';

export const zhHans = { ...machines, ...modelSettings, ...settings };
