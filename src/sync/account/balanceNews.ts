/** Notifies every view of the account's balance that it should be read again. */
import { createListeners } from '@/utils/listeners';

export const balanceNews = createListeners('balance');
