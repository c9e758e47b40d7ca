import { ui } from '@/theme/sizeTokens';

/** The style of the reading column, for rows of the chat list that aren't messages. */
export const chatColumn = { width: '100%', maxWidth: ui.content.reading, alignSelf: 'center' } as const;
