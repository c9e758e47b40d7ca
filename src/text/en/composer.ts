/** The message box and its controls. */

export const composer = {
  agentInput: {
    permissionMode: {
      title: 'PERMISSION MODE',
      default: 'Default',
      auto: 'Auto',
      acceptEdits: 'Accept Edits',
      plan: 'Plan Mode',
      dontAsk: 'Do not ask',
      bypassPermissions: 'Yolo Mode',
      badgeAcceptAllEdits: 'Accept all edits',
      badgeBypassAllPermissions: 'Bypass all permissions',
      badgePlanMode: 'Plan mode',
    },
    permissionModeHint: {
      default: 'Asks before it changes files or runs commands',
      acceptEdits: 'Changes files by itself, asks before it runs commands',
      plan: 'Only reads and plans, changes nothing',
      bypassPermissions: 'Changes files and runs commands without asking',
    },
    sandboxPolicy: {
      title: 'SANDBOX POLICY',
      workspaceWrite: 'Workspace Only',
      unrestricted: 'Full Access',
      badgeUnrestricted: 'Full access',
    },
    suggestion: { fileLabel: 'FILE', folderLabel: 'FOLDER' },
    noMachinesAvailable: 'No machines',
  },
  agent: {
    title: 'Agents',
    detailTitle: 'Agent Details',
    modalDescription: 'Available agents for dispatch_task. Use agent_type parameter to specify.',
    emptyDescription:
      'Create an agent to define reusable AI configurations with custom instructions, tools, and models.',
    sourceBuiltin: 'Built-in',
    sourceGlobal: 'Global',
    sourceWorkspace: 'Workspace',
  },
};
