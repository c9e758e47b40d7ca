/** The message box and its controls. */
import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: 'MODO DE PERMISSÃO',
      default: 'Padrão',
      auto: 'Automático',
      acceptEdits: 'Aceitar edições',
      plan: 'Modo de plano',
      dontAsk: 'Não perguntar',
      bypassPermissions: 'Modo Yolo',
      badgeAcceptAllEdits: 'Aceita todas as edições',
      badgeBypassAllPermissions: 'Ignora todas as permissões',
      badgePlanMode: 'Modo de plano',
    },
    permissionModeHint: {
      default: 'Pergunta antes de alterar arquivos ou executar comandos',
      acceptEdits: 'Altera arquivos sem perguntar, mas pergunta antes de cada comando',
      plan: 'Só lê e planeja, não altera nada',
      bypassPermissions: 'Altera arquivos e executa comandos sem perguntar',
    },
    sandboxPolicy: {
      title: 'POLÍTICA DE SANDBOX',
      workspaceWrite: 'Só o workspace',
      unrestricted: 'Acesso total',
      badgeUnrestricted: 'Acesso total',
    },
    suggestion: { fileLabel: 'ARQUIVO', folderLabel: 'PASTA' },
    noMachinesAvailable: 'Nenhuma máquina',
  },
  agent: {
    title: 'Agentes',
    detailTitle: 'Detalhes do agente',
    modalDescription:
      'Agentes disponíveis para dispatch_task. Use o parâmetro agent_type para escolher um deles.',
    emptyDescription:
      'Crie um agente para definir configurações de IA reutilizáveis, com instruções, ferramentas e modelos próprios.',
    sourceBuiltin: 'Integrado',
    sourceGlobal: 'Global',
    sourceWorkspace: 'Workspace',
  },
};
