/** Builds the rows of the chat list from a session's display messages. */
import type { DisplayMessage } from '../reducer/reducerTypes';
import type { ToolGroupItem, ToolImageStrip } from './toolGroup';

/** One row of the chat list. */
export type ChatItem = DisplayMessage | ToolGroupItem | ToolImageStrip;
