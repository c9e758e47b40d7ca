/** Pictures and the interface that an agent generates. */
import type { TextParams } from '../textTable';

export const richContent = {
  inlineUi: {
    widgetLabel: 'Interactive widget',
    generating: 'Generating…',
    unfinished: 'Stopped before it was finished',
    tapToRun: 'Tap to run',
    rerun: 'Run again',
    scriptError: ({ message }: TextParams<'message'>) => `Script error: ${message}`,
    confirmTitle: 'Send this to the agent?',
    confirmSend: 'Send',
    confirmCancel: 'Cancel',
    openAddress: 'Open this address?',
    loadImage: ({ host }: TextParams<'host'>) => `Load the image from ${host}`,
    copyAsPrompt: 'Copy as prompt',
    copied: 'Copied — paste it into the conversation',
    copyFailed: 'Copy failed',
    noMachineCalls: 'Only what your agent shows in a conversation can use your computer.',
    noOriginSession: 'This file has no source conversation here, so results can only be copied.',
    leftPage: 'The page tried to open another address, so it was closed.',
    stoppedPage: 'The page overloaded the app, so it was stopped.',
    pageTookKeyboard: 'The page kept taking the keyboard, so it was stopped.',
    rejected: {
      'no-gesture': 'Ignored: the page tried to send without a click or key press.',
      'rate-limited': 'Ignored: sending too fast (at most once per second).',
      'budget-exhausted': 'This widget has reached its send limit.',
      'invalid-payload': 'Ignored: the page sent invalid or oversized data.',
    },
    submittedTitle: 'Submitted',
    submittedFromWidget: 'From a widget in an earlier reply',
    submittedFromFile: ({ path }: TextParams<'path'>) => `From ${path}`,
  },
  machineCall: {
    title: 'Run this on your computer?',
    fromOutside: 'A link from outside the app asks for it.',
    computer: 'Computer',
    action: 'Action',
    againForTool:
      'If you choose not to be asked again, this conversation can use the tool with any values until the app closes.',
    againForCall:
      'If you choose not to be asked again, that holds for exactly these values until the app closes.',
  },
  markdown: {
    codeCopied: 'Code copied to clipboard',
    copyFailed: 'Failed to copy code',
    mermaidRenderFailed: 'Could not draw the mermaid diagram',
  },
  images: { expired: 'Image expired', zoomHint: 'Scroll to zoom · double-click for 3×' },
};
