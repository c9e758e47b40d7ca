/** The messages of a conversation. */
import type { chat as english } from '../en/chat';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

export const chat: Translation<typeof english> = {
  chatList: {
    loadOlder: 'Carregar anteriores',
    rowFailed: 'Não é possível mostrar esta mensagem.',
    scrollToBottom: 'Ir para o final',
    collapseGroup: 'Recolher',
    syncingMessages: 'Carregando as últimas mensagens…',
    defaultForkTitle: 'Bifurcação',
    forkTitleFromParent: ({ name }) => `${name} · bifurcação`,
    forked: 'Continua em uma nova conversa',
    undoFork: 'Desfazer',
    forkErrorTitle: 'Não é possível bifurcar',
    forkErrorNoMachine: 'Esta thread não tem machineId e não pode ser encaminhada ao daemon.',
    forkFailedTitle: 'Falha ao bifurcar',
    forkFailedMessage: 'Nenhuma thread de bifurcação foi criada.',
    thinkingSegments: ({ count }) =>
      `${count} ${plural({ count, singular: 'trecho de raciocínio', plural: 'trechos de raciocínio' })}`,
    filesCount: ({ count }) => `${count} ${plural({ count, singular: 'arquivo', plural: 'arquivos' })}`,
    searchesCount: ({ count }) => `${count} ${plural({ count, singular: 'busca', plural: 'buscas' })}`,
    editsCount: ({ count }) => `${count} ${plural({ count, singular: 'mudança', plural: 'mudanças' })}`,
    commandsCount: ({ count }) => `${count} ${plural({ count, singular: 'comando', plural: 'comandos' })}`,
    browserOpsCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'passo do navegador', plural: 'passos do navegador' })}`,
    memoryCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'uso de memória', plural: 'usos de memória' })}`,
    toolsCount: ({ count }) => `${count} ${plural({ count, singular: 'ferramenta', plural: 'ferramentas' })}`,
    processedSummary: ({ parts }) => `Processado: ${parts}`,
    executedSteps: ({ count }) =>
      `${count} ${plural({ count, singular: 'passo executado', plural: 'passos executados' })}`,
    stepsRunning: 'Trabalhando…',
    stepsDone: ({ count }) =>
      `${count} ${plural({ count, singular: 'etapa concluída', plural: 'etapas concluídas' })}`,
    stepsEarlier: ({ count }) =>
      `${count} ${plural({ count, singular: 'etapa anterior', plural: 'etapas anteriores' })}`,
    stepVerbRead: 'Ler',
    stepVerbWrite: 'Escrever',
    stepVerbEdit: 'Editar',
    stepVerbSearch: 'Buscar',
    stepVerbOpen: 'Abrir',
    stepVerbView: 'Ver',
    stepVerbOperate: 'Usar',
    stepVerbRun: 'Executar',
    stepVerbMemory: 'Lembrar',
    stepVerbPlan: 'Planejar',
    stepVerbDelegate: 'Delegar',
    stepRead: 'Arquivo lido',
    stepWrite: 'Arquivo escrito',
    stepEdit: 'Arquivo editado',
    stepSearch: 'Busca feita',
    stepFind: 'Arquivos procurados',
    stepOpen: 'Página aberta',
    stepView: 'Página vista',
    stepOperate: 'Página usada',
    stepRun: 'Comando executado',
    stepMemory: 'Memória consultada',
    stepImage: 'Imagem gerada',
    stepComputer: 'Computador usado',
    stepSkill: 'Skill preparada',
    stepPlan: 'Plano atualizado',
    stepDelegate: 'Tarefa delegada',
    stepOther: 'Etapa executada',
  },
  message: {
    switchedToMode: ({ mode }) => `Modo alterado para ${mode}`,
    usageLimitUntil: ({ time }) => `Limite de uso atingido até ${time}`,
    unknownEvent: 'Evento desconhecido',
    unknownTime: 'horário desconhecido',
  },
  messages: {
    actions: 'Ações da mensagem',
  },
  externalEvent: {
    received: ({ source }) => `Recebido via conector · ${source}`,
    showRaw: 'Mensagem original',
    hideRaw: 'Ocultar original',
    showInstructions: 'Mostrar instruções de processamento',
    hideInstructions: 'Ocultar instruções de processamento',
    noSubject: '(sem assunto)',
    hasAttachment: 'Com anexos',
    collapseBody: 'Recolher',
    noPreview: 'Só o cabeçalho foi recebido.',
    readFull: 'Ler mensagem completa',
    fullFailed:
      'Não foi possível carregar a mensagem completa. O computador com esta caixa de correio pode estar offline.',
    fullTruncated: 'A mensagem completa foi encurtada para exibição.',
  },
};
