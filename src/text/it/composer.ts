import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: 'MODALITÀ DI AUTORIZZAZIONE',
      default: 'Predefinita',
      auto: 'Automatica',
      acceptEdits: 'Accetta modifiche',
      plan: 'Modalità piano',
      dontAsk: 'Non chiedere',
      bypassPermissions: 'Modalità Yolo',
      badgeAcceptAllEdits: 'Accetta tutte le modifiche',
      badgeBypassAllPermissions: 'Ignora tutte le autorizzazioni',
      badgePlanMode: 'Modalità piano',
    },
    permissionModeHint: {
      default: 'Chiede prima di modificare file o eseguire comandi',
      acceptEdits: 'Modifica i file senza chiedere, ma chiede prima di eseguire comandi',
      plan: 'Legge e pianifica soltanto, non modifica nulla',
      bypassPermissions: 'Modifica file ed esegue comandi senza chiedere',
    },
    sandboxPolicy: {
      title: 'CRITERI DELLA SANDBOX',
      workspaceWrite: 'Solo workspace',
      unrestricted: 'Accesso completo',
      badgeUnrestricted: 'Accesso completo',
    },
    suggestion: { fileLabel: 'FILE', folderLabel: 'CARTELLA' },
    noMachinesAvailable: 'Nessun computer',
  },
  agent: {
    title: 'Agenti',
    detailTitle: "Dettagli dell'agente",
    modalDescription: 'Agenti disponibili per dispatch_task. Per sceglierne uno usa il parametro agent_type.',
    emptyDescription:
      'Crea un agente per definire configurazioni IA riutilizzabili, con istruzioni, strumenti e modelli propri.',
    sourceBuiltin: 'Integrato',
    sourceGlobal: 'Globale',
    sourceWorkspace: 'Workspace',
  },
};
