/** The messages of a conversation. */
import type { TextParams } from '../textTable';
import { plural } from './plural';

export const chat = {
  chatList: {
    loadOlder: 'Load earlier',
    rowFailed: 'This message cannot be shown.',
    scrollToBottom: 'Scroll to bottom',
    collapseGroup: 'Collapse',
    answering: ({ name }: TextParams<'name'>) => `${name} is answering`,
    answered: ({ name }: TextParams<'name'>) => `${name} has answered`,
    taskDone: 'Done',
    taskOpen: 'Not done',
    syncingMessages: 'Loading latest messages…',
    moreFollow: 'More messages follow',
    defaultForkTitle: 'Fork',
    forkTitleFromParent: ({ name }: TextParams<'name'>) => `${name} · fork`,
    forkErrorTitle: 'Cannot Fork',
    forkErrorNoMachine: 'This thread is missing a machineId and cannot route to the daemon.',
    forkFailedTitle: 'Fork Failed',
    forkFailedMessage: 'No fork thread was created.',
    thinkingSegments: ({ count }: TextParams<'count'>) =>
      `${count} thinking ${plural({ count, singular: 'segment', plural: 'segments' })}`,
    filesCount: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'file', plural: 'files' })}`,
    searchesCount: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'search', plural: 'searches' })}`,
    editsCount: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'edit', plural: 'edits' })}`,
    commandsCount: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'command', plural: 'commands' })}`,
    browserOpsCount: ({ count }: TextParams<'count'>) =>
      `${count} browser ${plural({ count, singular: 'action', plural: 'actions' })}`,
    memoryCount: ({ count }: TextParams<'count'>) =>
      `${count} memory ${plural({ count, singular: 'operation', plural: 'operations' })}`,
    toolsCount: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'tool', plural: 'tools' })}`,
    processedSummary: ({ parts }: TextParams<'parts'>) => `Processed ${parts}`,
    executedSteps: ({ count }: TextParams<'count'>) =>
      `Executed ${count} ${plural({ count, singular: 'step', plural: 'steps' })}`,
    stepsRunning: 'Working…',
    stepsDone: ({ count }: TextParams<'count'>) =>
      `Completed ${count} ${plural({ count, singular: 'step', plural: 'steps' })}`,
    stepsEarlier: ({ count }: TextParams<'count'>) =>
      `${count} earlier ${plural({ count, singular: 'step', plural: 'steps' })}`,
    stepVerbRead: 'Read',
    stepVerbWrite: 'Write',
    stepVerbEdit: 'Edit',
    stepVerbSearch: 'Search',
    stepVerbOpen: 'Open',
    stepVerbView: 'View',
    stepVerbOperate: 'Use',
    stepVerbRun: 'Run',
    stepVerbMemory: 'Recall',
    stepVerbPlan: 'Plan',
    stepVerbDelegate: 'Arrange',
    stepRead: 'Read a file',
    stepWrite: 'Wrote a file',
    stepEdit: 'Edited a file',
    stepSearch: 'Searched',
    stepFind: 'Looked for files',
    stepOpen: 'Opened a page',
    stepView: 'Viewed a page',
    stepOperate: 'Used a page',
    stepRun: 'Ran a command',
    stepMemory: 'Checked memory',
    stepImage: 'Generated an image',
    stepComputer: 'Used the computer',
    stepSkill: 'Prepared a skill',
    stepPlan: 'Updated the plan',
    stepDelegate: 'Arranged a task',
    stepOther: 'Performed a step',
  },
  message: {
    switchedToMode: ({ mode }: TextParams<'mode'>) => `Switched to ${mode} mode`,
    usageLimitUntil: ({ time }: TextParams<'time'>) => `Usage limit reached until ${time}`,
    unknownEvent: 'Unknown event',
    unknownTime: 'an unknown time',
  },
  messages: {
    actions: 'Message actions',
  },
  externalEvent: {
    received: ({ source }: TextParams<'source'>) => `Received via connector · ${source}`,
    showRaw: 'Original message',
    hideRaw: 'Hide original',
    showInstructions: 'Show processing instructions',
    hideInstructions: 'Hide processing instructions',
    noSubject: '(no subject)',
    hasAttachment: 'Has attachments',
    collapseBody: 'Collapse',
    noPreview: 'Only the envelope was received.',
    readFull: 'Read full message',
    fullFailed: "Couldn't load the full message. The computer with this mailbox may be offline.",
    fullTruncated: 'Full message was shortened for display.',
  },
};
