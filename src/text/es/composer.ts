import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: 'MODO DE PERMISOS',
      default: 'Predeterminado',
      auto: 'Automático',
      acceptEdits: 'Aceptar cambios',
      plan: 'Modo Plan',
      dontAsk: 'No preguntar',
      bypassPermissions: 'Modo YOLO',
      badgeAcceptAllEdits: 'Aceptar todos los cambios',
      badgeBypassAllPermissions: 'Omitir todos los permisos',
      badgePlanMode: 'Modo Plan',
    },
    permissionModeHint: {
      default: 'Pregunta antes de cambiar archivos o ejecutar comandos',
      acceptEdits: 'Cambia archivos sin preguntar, pero consulta antes cada comando',
      plan: 'Solo lee y planifica, no cambia nada',
      bypassPermissions: 'Cambia archivos y ejecuta comandos sin preguntar',
    },
    sandboxPolicy: {
      title: 'ACCESO A ARCHIVOS',
      workspaceWrite: 'Solo espacio de trabajo',
      unrestricted: 'Acceso completo',
      badgeUnrestricted: 'Acceso completo',
    },
    suggestion: { fileLabel: 'ARCHIVO', folderLabel: 'CARPETA' },
    noMachinesAvailable: 'No hay equipos',
  },
  agent: {
    title: 'Agentes',
    detailTitle: 'Detalles del agente',
    modalDescription:
      'Agentes disponibles para dispatch_task. Usa el parámetro agent_type para especificar uno.',
    emptyDescription:
      'Crea un agente para definir configuraciones de IA reutilizables con sus propias instrucciones, herramientas y modelos.',
    sourceBuiltin: 'Integrado',
    sourceGlobal: 'Global',
    sourceWorkspace: 'Espacio de trabajo',
  },
};
