import { ui } from '@/theme/sizeTokens';

/** The reading column, for what the list draws beside messages. */
export const chatColumn = { width: '100%', maxWidth: ui.content.reading, alignSelf: 'center' } as const;
