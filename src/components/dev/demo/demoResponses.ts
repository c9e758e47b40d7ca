/** The replies of the demo conversation, which repeat in the same order. Some include a tool call. */

export type DemoResponse = {
  text: string;
  toolCall?: { name: string; description: string; input: object; result: unknown };
};

const RESPONSES: readonly ((question: string) => DemoResponse)[] = [
  () => ({
    text: [
      'Hello! This is a demo, so no agent is at work here. Once you are signed in, agents on your own computers answer you. They can:',
      '',
      '- read and change the files of your projects',
      '- run commands and tests',
      '- go on working while you are away, and tell you when they need you',
      '',
      'Send another message to see one of them use a tool.',
    ].join('\n'),
  }),
  () => ({
    text: 'The project has a website in `site` and its tests in `tests`. What would you like to change?',
    toolCall: {
      name: 'Bash',
      description: 'List the files of the project',
      input: { command: 'ls', description: 'List the files of the project' },
      result: 'README.md\npackage.json\nsite\ntests',
    },
  }),
  (question) => ({
    text: `Nothing in the project mentions “${question}” yet. The front page would be the place for it:\n\n\`\`\`html\n<h1>Welcome</h1>\n<p>Made with care.</p>\n\`\`\``,
    toolCall: {
      name: 'Grep',
      description: 'Search the project',
      input: { pattern: question, path: '/demo' },
      result: 'No matches found',
    },
  }),
  () => ({
    text: '**Done.** That is all this demo can say. Sign in to work with agents of your own.',
  }),
];

let answered = 0;

export function resetDemoResponses(): void {
  answered = 0;
}

export function getDemoResponse(question: string): DemoResponse {
  const respond = RESPONSES[answered++ % RESPONSES.length];
  return respond?.(question) ?? { text: question };
}
