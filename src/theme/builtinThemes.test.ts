import { expect, test } from 'vitest';
import { darkTheme } from './darkTheme';
import { lightTheme } from './lightTheme';

test.each([
  ['light', lightTheme],
  ['dark', darkTheme],
])('the %s theme repeats its shared colours alike', (_name, { colors }) => {
  const { chat, groupped, sidebar } = colors;
  expect([
    colors.userMessageBackground,
    colors.userMessageText,
    colors.agentMessageText,
    colors.agentEventText,
    colors.sidebarRowHover,
    colors.sidebarRowSelected,
    groupped.listPage,
    groupped.listCard,
    groupped.listCardRaised,
    chat.backdrop,
    chat.agentText.toLowerCase(),
  ]).toEqual([
    chat.userBubble,
    chat.userBubbleText,
    chat.agentText,
    chat.eventText,
    sidebar.rowHover,
    sidebar.rowSelected,
    chat.backdrop,
    chat.panelLow,
    chat.panel,
    colors.surface,
    colors.text.toLowerCase(),
  ]);
});
