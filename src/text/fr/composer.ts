import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: 'MODE D’AUTORISATION',
      default: 'Par défaut',
      auto: 'Auto',
      acceptEdits: 'Accepter les modifications',
      plan: 'Mode plan',
      dontAsk: 'Ne pas demander',
      bypassPermissions: 'Mode Yolo',
      badgeAcceptAllEdits: 'Toutes les modifications acceptées',
      badgeBypassAllPermissions: 'Aucune demande d’autorisation',
      badgePlanMode: 'Mode plan',
    },
    permissionModeHint: {
      default: 'Demande avant chaque modification de fichier ou commande',
      acceptEdits: 'Modifie seul les fichiers, demande avant chaque commande',
      plan: 'Lit et planifie seulement, ne modifie rien',
      bypassPermissions: 'Modifie des fichiers et exécute des commandes sans demander',
    },
    sandboxPolicy: {
      title: 'BAC À SABLE',
      workspaceWrite: 'Espace de travail seul',
      unrestricted: 'Accès complet',
      badgeUnrestricted: 'Accès complet',
    },
    suggestion: { fileLabel: 'FICHIER', folderLabel: 'DOSSIER' },
    noMachinesAvailable: 'Aucune machine',
  },
  agent: {
    title: 'Agents',
    detailTitle: 'Détails de l’agent',
    modalDescription:
      'Agents disponibles pour dispatch_task. Utilisez le paramètre agent_type pour préciser.',
    emptyDescription:
      'Créez un agent pour définir une configuration d’IA réutilisable, avec ses instructions, ses outils et son modèle.',
    sourceBuiltin: 'Intégré',
    sourceGlobal: 'Global',
    sourceWorkspace: 'Espace de travail',
  },
};
