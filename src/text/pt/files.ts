/** Files, folders and the space they take. */
import type { files as english } from '../en/files';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

export const files: Translation<typeof english> = {
  files: {
    searchPlaceholder: 'Buscar arquivos...',
    detachedHead: 'HEAD desanexado',
    summary: ({ staged, unstaged }) => `${staged} preparados • ${unstaged} não preparados`,
    notRepo: 'Não é um repositório git',
    notUnderGit: 'Este diretório não está sob controle de versão do git',
    searching: 'Buscando arquivos...',
    noFilesFound: 'Nenhum arquivo encontrado',
    noFilesInProject: 'Nenhum arquivo no projeto',
    tryDifferentTerm: 'Tente outro termo de busca',
    searchResults: ({ count }) => `Resultados da busca (${count})`,
    projectRoot: 'Raiz do projeto',
    stagedChanges: ({ count }) => `Alterações preparadas (${count})`,
    unstagedChanges: ({ count }) => `Alterações não preparadas (${count})`,
    loadingFile: ({ fileName }) => `Carregando ${fileName}...`,
    binaryFile: 'Arquivo binário',
    cannotDisplayBinary: 'Não é possível mostrar o conteúdo de um arquivo binário',
    previousFile: 'Anterior',
    nextFile: 'Próximo',
    pagerPosition: ({ index, count }) => `${index} de ${count}`,
    tapImageToZoom: 'Toque para ampliar',
    diff: 'Diff',
    file: 'Arquivo',
    fileEmpty: 'O arquivo está vazio',
    folderEmpty: 'A pasta está vazia',
    fileKeepsChanging:
      'Este arquivo está sendo gravado o tempo todo e não pode ser lido por inteiro. Tente de novo em instantes.',
    noChanges: 'Nenhuma alteração para mostrar',
    fileTooLargeInline:
      'Este arquivo é grande demais para abrir pela conexão do chat. Atualize o app desktop para transmiti-lo.',
    fileStreamRequiresUpdate:
      'Este computador não pode mais enviar arquivos pela conexão do chat. Atualize o app desktop para transmiti-los.',
    fileStreamMediaUnsupported:
      'Vídeo e áudio só são transmitidos no aplicativo do celular. Abra-os lá ou baixe em um dispositivo desktop.',
    openInDefaultApp: 'Abrir no aplicativo padrão',
    openExternallyHint:
      'O Norvo não consegue pré-visualizar este arquivo aqui. Abra-o no aplicativo padrão ou mostre-o na pasta.',
    streamPreparing: 'Preparando a transmissão…',
    streamCached: 'Reproduzindo do cache local',
    streamCacheLoaded: 'Carregado do cache local',
    preview: 'Pré-visualização',
    source: 'Código-fonte',
    markdownSourceFallback:
      'Este documento é grande demais para a pré-visualização formatada. Mostrando o código-fonte.',
    emptyFile: 'Arquivo vazio',
    streamCachedUnverified: 'Mostrando o cache local (não verificado com o servidor)',
    streamDownloading: ({ percent }) => `Baixando ${percent}%`,
    streamUnavailable:
      'A transmissão de arquivos não está disponível agora. A conexão do chat não é afetada; tente novamente mais tarde.',
    previewEndsAt: ({ place }) =>
      `A pré-visualização termina em ${place}. Abra o próprio arquivo para ver o restante.`,
    fileTooLargeToPreview:
      'Este arquivo é grande demais para a pré-visualização aqui. Use Baixar para abri-lo.',
    fileTooLargeToDownload: ({ limitMb }) =>
      `Este arquivo tem mais de ${limitMb} MB e não pode ser baixado aqui. Abra-o no computador em que está.`,
    fileTooLargeForMobile: ({ limitMb }) =>
      `Este arquivo tem mais de ${limitMb} MB e não pode ser pré-visualizado nem baixado no celular. Abra-o no computador.`,
    saveToPhotos: 'Salvar em Fotos',
    saveToFiles: 'Salvar / Compartilhar…',
    savedToPhotos: 'Salvo em Fotos',
    shareFile: 'Compartilhar…',
    videoPlaybackFailed: 'Não foi possível reproduzir este vídeo.',
    videoRetry: 'Tentar novamente',
    videoPlaybackFailedHint: 'Baixe-o para reproduzir neste dispositivo.',
  },
  storage: {
    desktopClaimDriving: ({ who, minutes }) =>
      `A sessão "${who}" está controlando seu desktop · ${minutes} min`,
    desktopClaimDrivingApp: ({ who, app }) => `A sessão "${who}" está operando ${app} em segundo plano`,
    desktopClaimStop: 'Parar',
    desktopClaimStopped: ({ seconds }) => `Parado: os agentes não podem controlar o desktop por ${seconds} s`,
    diskPressureTitleNotice: 'O espaço em disco está acabando',
    diskPressureTitleUrgent: 'Pouco espaço em disco',
    diskPressureTitleCritical: 'Espaço em disco em nível crítico',
    diskPressureBody: ({ free, disk }) =>
      `Restam só ${free} em ${disk}. Limpe agora para que agentes, builds e atualizações não falhem.`,
    diskPressureVolumes: 'Volumes monitorados',
    diskPressureAskAi: 'Pedir ajuda da IA para limpar',
    diskPressureOpenStorage: 'Configurações de armazenamento',
    diskPressureDismiss: 'Mais tarde',
    diskPressureRequestSent: 'Pedido de limpeza enviado ao Wobba',
    diskPressureRequestFailed: 'Não foi possível enviar o pedido de limpeza',
    diskPressureRequestNotTaken: 'O computador não recebeu a mensagem. Tente novamente em instantes.',
    diskPressureSimulated: 'Simulado (dev)',
    diskSoftBlockTitle: 'Espaço em disco em nível crítico',
    diskSoftBlockBody: ({ free, disk }) =>
      `Restam só ${free} em ${disk}. Uma nova tarefa pode falhar ao gravar arquivos. Limpar primeiro?`,
    diskSoftBlockCleanFirst: 'Limpar primeiro',
    diskSoftBlockContinue: 'Continuar mesmo assim',
    screenTitle: 'Armazenamento',
    readError: 'Não foi possível ler o uso do espaço. Tente novamente.',
    cleanupTitle: 'Limpar dados regeneráveis',
    cleanupPrompt: ({ size }) =>
      `Serão removidos cerca de ${size} de logs de diagnóstico de execuções em segundo plano e de plugins. Sessões, memória, bancos de dados, credenciais, plugins e configurações instalados, workspaces e arquivos do usuário nunca são excluídos.`,
    cleanupAction: 'Limpar com segurança',
    cleanupComplete: 'Limpeza concluída',
    cleanupResult: ({ deleted, observed, failures, free }) =>
      `${deleted} excluídos; aumento de espaço livre observado ${observed}; ${failures} ${plural({ count: failures, singular: 'item falhou', plural: 'itens falharam' })}. Espaço livre: ${free}.`,
    cleanupError: 'A limpeza falhou',
    runtimeBudget: 'Limite de disco do runtime',
    freeSpace: 'Espaço livre',
    managedData: 'Dados regeneráveis gerenciados',
    plannedCleanup: 'Limpeza planejada',
    totalBudget: 'Limite total do cache',
    lowDisk:
      'O espaço em disco está baixo. O Norvo remove automaticamente só os logs regeneráveis gerenciados que podem ser limpos.',
    categories: 'Categorias',
    categoryRuns: 'Logs de execuções em segundo plano',
    categoryRunsDescription:
      'Saída de ferramentas guardada para execuções em segundo plano ativas e recém-concluídas. A saída ativa ou não lida continua protegida.',
    categoryPluginLogs: 'Logs de diagnóstico de plugins',
    categoryPluginLogsDescription:
      'Saída regenerável de plugins, capturada pelo host e guardada por até sete dias.',
    categoryOther: 'Outros logs gerenciados',
    categoryOtherDescription: 'Dados de diagnóstico regeneráveis gerenciados pelo Norvo.',
    protectedCategory: ({ name }) => `${name} (protegido)`,
    categorySize: ({ total, cleanable }) => `${total} (${cleanable} limpável)`,
    warningSummary: ({ count }) =>
      `${count} ${plural({ count, singular: 'item de armazenamento não pôde ser inspecionado com segurança e ficou', plural: 'itens de armazenamento não puderam ser inspecionados com segurança e ficaram' })} fora da limpeza.`,
    protected: 'protegido',
    cleanable: 'limpável',
    processing: 'Processando…',
    previewThenClean: 'Revisar a prévia e limpar com segurança',
    legacyTitle: 'Dados legados migrados',
    legacyDescription:
      'Cópias antigas deixadas por uma migração concluída. Cada item só é excluído depois que o Norvo confirma de novo que o registro atual de sessões já contém o histórico dele.',
    legacyNone: 'Nenhum resto de migração. Não há nada a recuperar.',
    legacyTotal: 'Dados legados no disco',
    legacyReclaimable: 'Redundância verificada',
    legacyProtected: ({ count }) =>
      `${count} ${plural({ count, singular: 'item mantido', plural: 'itens mantidos' })}: o histórico não foi encontrado em nenhum outro lugar.`,
    categoryLegacyTranscripts: 'Transcrições anteriores ao registro de sessões',
    categoryLegacyTranscriptsDescription:
      'Transcrições JSONL por sessão, de antes do registro de sessões. Recuperadas só para sessões cujo registro tem pelo menos o mesmo histórico.',
    categoryLegacyRuntimeStore: 'Banco de dados de sessões legado',
    categoryLegacyRuntimeStoreDescription:
      'O antigo banco sessions.db do runtime. Recuperado só quando todas as linhas dele estão no banco de dados principal.',
    legacyAction: 'Recuperar dados verificados',
    legacyConfirmTitle: 'Excluir dados legados migrados',
    legacyConfirmPrompt: ({ size }) =>
      `Serão excluídos cerca de ${size} de cópias antigas. Estes dados não podem ser regenerados, por isso só são removidos os itens cujo histórico foi verificado de novo no armazenamento atual; o que não foi comprovado permanece.`,
    legacyComplete: 'Recuperação concluída',
    legacyResult: ({ deleted, observed, failures }) =>
      `${deleted} excluídos; aumento de espaço livre observado ${observed}; ${failures} ${plural({ count: failures, singular: 'item mantido ou com falha', plural: 'itens mantidos ou com falha' })}.`,
    legacyError: 'A recuperação falhou',
    deviceSectionTitle: 'Este dispositivo',
    machineSectionTitle: ({ name }) => `Computador: ${name}`,
    deviceScanning: 'Analisando este dispositivo…',
    deviceCacheTotal: 'Cache',
    deviceCacheHint: 'Limpar o cache não afeta nada; imagens e arquivos são baixados de novo quando preciso.',
    deviceBucketSessionFiles: 'Arquivos das sessões',
    deviceBucketImages: 'Imagens',
    deviceBucketTemp: 'Arquivos temporários',
    deviceBucketOther: 'Outros (gerenciados pelo sistema)',
    deviceClearAction: 'Limpar cache',
    deviceClearConfirmTitle: 'Limpar cache?',
    deviceClearConfirmPrompt: ({ size }) =>
      `Serão removidos deste dispositivo cerca de ${size} de imagens em cache, arquivos das sessões e arquivos temporários. As sessões, as configurações e o login permanecem.`,
    deviceClearResult: ({ freed }) => `${freed} liberados.`,
    noComputer:
      'Nenhum computador conectado ainda. O armazenamento de um computador aparece aqui quando o Norvo estiver em execução nele.',
    deviceClearConfirmAction: 'Limpar',
    deviceClearError: 'Não foi possível limpar o cache',
  },
  directoryPicker: {
    title: 'Escolher diretório de trabalho',
    loadFailed: 'Não foi possível carregar o diretório',
    currentDirectory: 'Diretório atual',
    newSubdirectory: 'Novo subdiretório',
    namePlaceholder: 'ex.: meu-projeto',
    browse: 'Procurar diretórios',
    parentDirectory: 'Diretório acima',
    noSubdirectories: 'Nenhum subdiretório neste diretório',
    useCurrent: 'Usar o diretório atual',
  },
};
