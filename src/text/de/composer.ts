/** The message box and its controls. */
import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: 'BERECHTIGUNGSMODUS',
      default: 'Standard',
      auto: 'Automatisch',
      acceptEdits: 'Änderungen annehmen',
      plan: 'Planmodus',
      dontAsk: 'Nicht nachfragen',
      bypassPermissions: 'Yolo-Modus',
      badgeAcceptAllEdits: 'Alle Änderungen annehmen',
      badgeBypassAllPermissions: 'Alle Berechtigungen umgehen',
      badgePlanMode: 'Planmodus',
    },
    permissionModeHint: {
      default: 'Fragt, bevor Dateien geändert oder Befehle ausgeführt werden',
      acceptEdits: 'Ändert Dateien ohne Rückfrage, fragt aber vor Befehlen',
      plan: 'Liest und plant nur, ändert nichts',
      bypassPermissions: 'Ändert Dateien und führt Befehle ohne Rückfrage aus',
    },
    sandboxPolicy: {
      title: 'SANDBOX-RICHTLINIE',
      workspaceWrite: 'Nur Arbeitsbereich',
      unrestricted: 'Vollzugriff',
      badgeUnrestricted: 'Vollzugriff',
    },
    suggestion: { fileLabel: 'DATEI', folderLabel: 'ORDNER' },
    noMachinesAvailable: 'Keine Maschinen',
  },
  agent: {
    title: 'Agenten',
    detailTitle: 'Agentendetails',
    modalDescription: 'Verfügbare Agenten für dispatch_task. Wähle mit dem Parameter agent_type einen aus.',
    emptyDescription:
      'Erstelle einen Agenten, um KI-Konfigurationen mit eigenen Anweisungen, Werkzeugen und Modellen wiederzuverwenden.',
    sourceBuiltin: 'Integriert',
    sourceGlobal: 'Global',
    sourceWorkspace: 'Workspace',
  },
};
