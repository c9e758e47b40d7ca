/** Sources of incoming messages. */
import type { connectors as english } from '../en/connectors';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

/** How an agent has the user choose where a new connector is mounted. */
const CHOOSE_MOUNT = `Quando estiver recebendo, ele precisa ser montado (um Conector não montado rejeita as mensagens), mas quem decide onde sou eu. Se eu já disse neste pedido, faça assim. Senão, pergunte uma única vez com um cartão de escolha (ferramenta \`decision\`, mode: choice) que ofereça, nesta ordem: 1) “Um Wobba novo só para este conector (recomendado)” → \`norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>\`; 2) “Esta conversa” → \`norvo-host-cli inbox bind <sourceId>\`; 3) “Outra conversa” → pergunte qual e depois \`norvo-host-cli inbox bind <sourceId> <sessionId>\`. Nunca escolha por mim e não liste nem escolha outras sessões por conta própria.`;

export const connectors: Translation<typeof english> = {
  connectors: {
    title: 'Conectores',
    tabConnectors: 'Conectores',
    tabMounted: 'Conversas vinculadas',
    recommended: 'Recomendados',
    connectedHeader: ({ count }) => `Conectados · ${count}`,
    allAvailable: 'Todos os conectores',
    searchPlaceholder: 'Buscar conectores',
    noMatch: 'Nenhum conector corresponde',
    empty: 'Ainda não há nada para conectar',
    categoryAll: 'Todos',
    catIphone: 'iPhone',
    catProductivity: 'Produtividade',
    catCommunication: 'Mensagens',
    catData: 'Dados',
    catDev: 'Desenvolvimento',
    catLife: 'Dia a dia',
    catOther: 'Outros',
    abilityUse: 'O agente pode usar',
    abilityReceive: 'Recebe mensagens',
    stateAttention: 'Precisa de atenção',
    statePaused: 'Pausado',
    stateConnected: 'Conectado',
    stateAvailable: 'Não conectado',
    stateComingSoon: 'Em breve',
    stateUnavailable: 'Indisponível neste dispositivo',
    allowed: 'Permitido',
    stateNotAllowed: 'Não permitido',
    stateDenied: 'Negado',
    openSettings: 'Abrir Ajustes',
    unverified: 'Não verificado',
    connect: 'Conectar',
    advanced: 'Configurações avançadas',
    directoryNote: 'Vem de um diretório público. O Norvo ainda não o testou.',
    directoryConnectPrompt: 'Conectar pela Wobba',
    extensionsHint: 'As plataformas de mensagens e os serviços MCP agora ficam em Conectores.',
    typeLabel: ({ platform }) => `Conector ${platform}`,
    iphoneFooter:
      'Você pode retirar qualquer permissão nos Ajustes do celular a qualquer momento. A Wobba só lê quando você pede e pergunta antes de escrever.',
    usableTitle: 'O que a Wobba pode fazer:',
    usableFooter:
      'As consultas são feitas na hora. O que adiciona ou altera dados segue o modo de permissão da conversa.',
    iphoneNeedsPhone: 'Abra o Norvo no iPhone para gerenciar isto. Só lá o sistema pode pedir sua permissão.',
    calendarName: 'Calendário',
    calendarDesc: 'Ver e adicionar eventos',
    remindersName: 'Lembretes',
    remindersDesc: 'Ver, adicionar e concluir lembretes',
    contactsName: 'Contatos',
    contactsDesc: 'Encontrar pessoas',
    locationName: 'Localização',
    locationDesc: 'Saber onde você está quando você perguntar',
    alarmsName: 'Alarmes',
    alarmsDesc: 'Criar, ver e cancelar alarmes e timers',
    homeName: 'Casa',
    homeDesc: 'Ver e controlar as luzes e tomadas da casa',
    healthName: 'Apple Saúde',
    healthDesc: 'Ler passos e sono do Apple Saúde, sem gravar nada',
    toolCalendarRead: 'Ver eventos',
    toolCalendarWrite: 'Adicionar evento',
    toolRemindersRead: 'Ver lembretes',
    toolRemindersCreate: 'Adicionar lembrete',
    toolRemindersComplete: 'Concluir lembrete',
    toolContactsSearch: 'Buscar contatos',
    toolLocationCurrent: 'Obter a localização atual, só com o aplicativo aberto',
    toolAlarmsList: 'Ver os alarmes e timers do Norvo',
    toolAlarmsSet: 'Criar um alarme ou timer',
    toolAlarmsCancel: 'Cancelar um alarme ou timer',
    toolHomeList: 'Ver os acessórios da casa e o estado deles',
    toolHomeSet: 'Ligar e desligar luzes e tomadas e ajustar o brilho, nunca fechaduras nem portas',
    toolHealthSteps: 'Ler passos',
    toolHealthSleep: 'Ler sono',
    healthAskedByAgent: 'O agente precisa ler dados do Apple Saúde para responder à sua pergunta.',
    healthSheetBody:
      'O Norvo lê seus passos e seu sono só para responder às perguntas que você faz ao agente. Nada é gravado no Apple Saúde nem enviado para publicidade.',
    healthSheetReads: 'Lê: passos, sono',
    healthSheetDetail:
      'Os dados vão só para o agente no seu próprio computador e não são coletados pelos nossos servidores. A leitura acontece apenas quando você pede, nunca em segundo plano.',
    healthSheetStatus: 'Status',
    healthStateAsked: 'Acesso solicitado. Você altera item por item no iPhone.',
    healthManageHint:
      'Em Ajustes do iOS > Privacidade e Segurança > Saúde > Norvo, você pode ativar ou desativar passos e sono.',
    healthStateUnavailable: 'O Apple Saúde não está disponível neste dispositivo.',
    healthStateNotAsked: 'Não autorizado',
    healthNotNow: 'Agora não',
    healthAuthorize: 'Autorizar',
    healthManage: 'Gerenciar',
  },
  inbox: {
    headerSourcesTitle: 'Conectores montados',
    headerMountAction: 'Montar um conector…',
    headerSourcesEmpty: 'Nenhum conector montado nesta conversa',
    emptyTitle: 'Sua caixa de entrada está vazia',
    emptyDescription: 'Conecte-se com amigos para começar a compartilhar sessões.',
    updates: 'Atualizações',
    roomsTab: 'Conversas montadas',
    sourceSessionLink: 'Montado em uma conversa →',
    sourceUnbind: 'Desmontar desta conversa',
    sourceUnbindConfirmTitle: ({ name }) => `Desmontar "${name}"?`,
    sourceUnbindConfirmBody:
      'Esta conversa deixa de receber mensagens deste conector. Ele continua escutando, mas rejeita as novas mensagens até ser montado de novo em uma conversa.',
    sourceUnbindAction: 'Desmontar',
    mountPickerTitle: 'Montar um conector nesta conversa',
    mountPickerEmpty: 'Ainda não há conectores. Adicione um na página Conectores primeiro.',
    mountPickerUnmountedGroup: 'Não montados, prontos para escolher',
    mountPickerMountedElsewhereGroup: 'Montados em outro lugar: escolher um o move para cá',
    mountPickerBoundHint: ({ session }) => `montado em "${session}"`,
    mountConfirmTitle: ({ name }) => `Montar "${name}" nesta conversa?`,
    mountConfirmBody: 'As mensagens dele vão chegar a esta conversa e acionar a IA automaticamente.',
    mountConfirmMoveWarn: ({ name, session }) =>
      `"${name}" está montado em "${session}". Depois da mudança, aquela conversa não recebe mais mensagens novas dele.`,
    mountConfirmPermissionWarn:
      '\u26A0\uFE0F Esta conversa usa um modo de permissão amplo. Conteúdo externo não confiável vai conduzir um Agente que pode executar comandos. Considere restringir as permissões antes.',
    mountAction: 'Montar',
    mountFailed: 'Não foi possível montar o conector',
    stillMounted: ({ name }) =>
      `As mensagens de "${name}" continuam chegando a esta conversa. Tente novamente.`,
    mountDone: ({ name }) => `"${name}" está montado. As mensagens agora chegam a esta conversa.`,
    seeAll: 'Ver todos',
    sourcesTitle: 'Origens de mensagens',
    manageSources: 'Gerenciar conectores',
    sourcesSubtitleSimple:
      'Cada plugin de conector controla a própria conexão. Mensagens diretas e menções ao Bot chegam na hora à conversa em que o conector está montado, e cada grupo tem um tópico permanente próprio abaixo dela.',
    availableSources: 'Origens de mensagens',
    customSources: 'Outras origens conectadas',
    subscriptionsEmpty: 'Nenhuma assinatura personalizada ainda',
    addSubscription: 'Adicionar assinatura personalizada',
    mountedEmpty: 'Nenhum conector montado ainda',
    mountedEmptyHint:
      'Um conector só entrega mensagens à conversa em que está montado. Sem isso, ele rejeita o que chega. Monte um pelo controle Conectores de uma conversa ou deixe o Agente montá-lo na conversa atual durante a configuração.',
    mountedSummary: ({ count, platforms }) =>
      `${count} ${plural({ count, singular: 'conector', plural: 'conectores' })} · ${platforms}`,
    mountedSummaryCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'conector', plural: 'conectores' })}`,
    mountedExpand: 'Mostrar',
    mountedCollapse: 'Ocultar',
    unmountAllConfirmTitle: ({ source }) => `Desmontar "${source}" desta conversa?`,
    unmountManyConfirmTitle: ({ count, conversation }) =>
      `Desmontar ${count} conectores de “${conversation}”?`,
    unmountAllConfirmBody:
      'A conversa e o histórico permanecem. Os conectores continuam escutando, mas rejeitam as novas mensagens até serem montados de novo.',
    unmountAllAction: 'Desmontar todos',
    detailStatusTitle: 'Status',
    detailReception: 'Recepção',
    detailStopReceiving: 'Parar de receber',
    detailMountTitle: 'Conversa montada',
    detailMountFooter:
      'As mensagens chegam só à conversa em que este conector está montado. Se não houver nenhuma, são rejeitadas.',
    detailMountedOn: 'Conversa',
    detailOpenConversation: 'Abrir',
    detailUnmountedHint: 'Não montado: as mensagens recebidas estão sendo rejeitadas',
    detailGroupTitle: 'Mensagens de grupo',
    detailGroupReceive: 'Recepção',
    detailPermissionTitle: 'Permissões',
    detailPermissionMode: 'Modo de permissão',
    detailPermissionFooter:
      'O que o Agent pode fazer com estas mensagens depende do modo de permissão da conversa montada. Altere-o lá.',
    detailManageTitle: 'Gerenciar',
    sourceActionResume: 'Retomar recebimento',
    sourceActionDiagnose: 'Perguntar ao Agente',
    sourceActionMount: 'Montar…',
    sourceActionConnect: 'Conectar',
    sourceActionOpen: 'Abrir conversa',
    groupAllTitle: 'Todas as mensagens',
    groupAllOn: 'Ativado',
    groupAllOff: 'Só @ e mensagens diretas',
    groupAllHint:
      'Com "Todas as mensagens", um modelo pequeno lê cada uma primeiro: só o que precisa de você aciona o Agente, as novidades úteis ficam como contexto e a conversa paralela é ignorada.',
    groupAllPromptTitle: 'Receber também as mensagens de grupo que não mencionam o Bot com @?',
    groupAllToday: ({ received, woken, noted }) =>
      `Hoje: ${received} recebidas · ${woken} acionaram o Agente · ${noted} guardadas`,
    groupAllNoModel:
      'O modelo de decisão não está disponível, por isso os grupos usam só menções com @. Defina-o em Configurações › Modelo de decisão.',
    migrateVaultStillLocked:
      'O cofre continua bloqueado. Confira a senha digitada no terminal e tente novamente.',
    migrateNoCredential:
      'O cofre não tem credencial de Bot para esta origem. Conecte-a de novo e depois mova a conversa.',
    migrateWorkspaceMismatch:
      'Esta sessão trabalha em um diretório próprio, mas só o workspace da origem acompanha a mudança: o prompt do projeto e a memória privada ficariam para trás. Monte o conector em uma conversa que trabalhe no workspace da origem ou mova esses arquivos para lá primeiro.',
    sourceStatusUnmountedShort: 'Não montado',
    sourceStatusListening: 'Escutando',
    sourceStatusReconnecting: 'Reconectando',
    sourceStatusPaused: 'Parado',
    sourceStatusNotEnabled: 'Não ativado',
    sourceStatusConnecting: 'Conectando',
    sourceStatusNotInstalled: 'Não instalado',
    sourceStatusNotConnected: 'Não conectado',
    sourceStatusChecking: 'Verificando',
    sourceStatusAwaitingFirstMessage: 'Escutando, mas não montado: as mensagens são rejeitadas',
    sourceNextPollHint: ({ minutes }) =>
      Number(minutes) <= 0 ? 'Próxima consulta agora' : `Próxima consulta em ~${minutes} min`,
    sourceUnboundRejected: ({ count, time }) =>
      `${count} ${plural({ count, singular: 'mensagem não entregue', plural: 'mensagens não entregues' })}, por não estar montado · última ${time}`,
    sourceActionResumeShort: 'Retomar',
    tabAvailable: 'Disponíveis',
    tabConnected: 'Conectados',
    searchConnectors: 'Buscar conectores',
    searchNoMatch: 'Nenhum conector corresponde',
    connectedEmpty: 'Nenhum conector ainda. Conecte um em «Disponíveis».',
    groupPlatforms: 'Plataformas',
    groupOtherSources: 'Outras fontes',
    connectAction: 'Conectar',
    addCustomOption: 'Outra origem de mensagens',
    addCustomOptionHint: 'Não está na lista? O Agente configura com você',
    addSourceSimpleHint:
      'Quando o conector estiver ativo, o Agente pergunta onde colocá-lo: um Wobba novo, esta conversa ou outra. Você pode movê-lo depois pelo controle Conectores de qualquer conversa.',
    addSourcePickerTitle: 'Escolha uma plataforma de mensagens',
    addSourcePickerHint:
      'Escolha uma plataforma. O Agente mostra os Bots que a CLI local já gerencia, e você escolhe qual conectar.',
    addAccountOptionHint: ({ label }) => `Adicionar ${label}`,
    addConnectorAccountHint: ({ platform }) => `Conecte sua conta ${platform}`,
    addConnectorBotHint: ({ platform }) => `Escolha ou crie um Bot ${platform}`,
    disconnectConfirmTitle: 'Desconectar a origem?',
    disconnectConfirmMessage: ({ name }) =>
      `Você deixa de receber mensagens de "${name}". A instância do conector, o vínculo com a sessão e o histórico permanecem, e você pode retomar depois.`,
    disconnect: 'Desconectar',
    disconnectFailed: 'Não foi possível parar o recebimento. Atualize o status e tente novamente.',
    resumeFailed: 'Não foi possível retomar o recebimento. Atualize o status e tente novamente.',
    unmountAllFailed: 'Não foi possível desmontar',
    groupAllFailed: 'Não foi possível alterar o recebimento do grupo',
    connectorRenameTitle: 'Renomear Conector',
    connectorRenameMessage: ({ source, externalId }) =>
      `Defina um nome de exibição. O ID do Conector (${source}) e o ID do Bot (${externalId}) não mudam.`,
    connectorRenamePlaceholder: 'Nome de exibição do Conector',
    connectorRenameEmpty: 'O nome de exibição não pode ficar vazio.',
    connectorRenameFailed: 'Não foi possível renomear o Conector',
    connectorRenameCloudBlockedTitle: 'Este Conector pertence a outra máquina',
    connectorRenameCloudBlockedBody:
      'Ele foi movido para um host de site e escuta lá. Renomeie-o naquela máquina.',
    connectorDeleteConfirmTitle: ({ name }) => `Excluir permanentemente o Perfil de Conector "${name}"?`,
    connectorDeleteConfirmBody: ({ platform, source, externalId, listener, session, credential }) =>
      `Plataforma: ${platform}
ID do Conector: ${source}
ID do Bot: ${externalId}
${listener}
${session}
${credential}

A exclusão para a escuta local, desmonta a Sessão e remove a referência da credencial de instância deste Perfil de Conector. A Sessão e o histórico de chat permanecem. Para não apagar uma credencial compartilhada ou recuperável, o valor no cofre é preservado por padrão. O Bot do fornecedor não é excluído automaticamente.`,
    connectorDeleteListenerState: ({ state }) => `Escuta local: ${state}`,
    connectorDeleteSessionBound: ({ session }) => `Sessão montada: ${session} (a Sessão não é excluída)`,
    connectorDeleteSessionUnbound: 'Sessão montada: nenhuma',
    connectorDeleteCredentialConfigured:
      'Credencial da instância: configurada (o valor no cofre é preservado por padrão)',
    connectorDeleteCredentialMissing: 'Credencial da instância: não configurada',
    connectorDeleteAction: 'Excluir Perfil de Conector',
    connectorDeleteFailed: 'Não foi possível excluir o Perfil de Conector',
    connectorDeleteCloudBlockedTitle: 'Este Conector pertence a outra máquina',
    connectorDeleteCloudBlockedBody: ({ status }) =>
      `Ele foi movido para um host de site e escuta lá (${status}). Exclua-o naquela máquina em vez de remover o Perfil de Conector local que restou.`,
    connectorDeleteDoneTitle: 'Perfil de Conector excluído',
    connectorDeleteDoneBody: ({ platform, externalId }) =>
      `O perfil local foi removido, mas o Bot ainda existe no fornecedor ${platform} (ID externo: ${externalId}). Quer que um Agente verifique exatamente este Bot e ajude você a parar ou excluir? Você vê o pedido antes de enviar.`,
    connectorDeleteBotCleanupAction: 'Pedir ao Agente',

    // What agents are asked to do, in the words of the user who sends it. They fill in what stands in angle brackets.
    addAccountAgentPrompt: ({ templateId, pluginId, skill }) =>
      [
        `Adicione um Bot Connector "${templateId}" (dono do template: ${pluginId}).`,
        `Ative a Skill genérica \`norvo-inbox\` e depois a Skill da plataforma \`${skill}\`.`,
        'Liste, só para leitura, cada usuário ou perfil e cada Bot que a CLI autenticada localmente gerencia, com o nome e o ID externo estável de cada Bot, e me peça para escolher um. Nunca use implicitamente o primeiro nem o atual. Peça minha confirmação antes de criar um Bot remoto.',
        'Guarde o pacote completo de credenciais do Bot escolhido em uma chave do cofre desta instância, usando só o importador privado da Skill da plataforma. Nunca busque nem separe credenciais à mão, e a credencial em texto puro não pode entrar no chat, em argv, em logs nem na saída comum de ferramentas.',
        `Depois crie ou reutilize a instância com \`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <rótulo-minúsculo-não-secreto> --external-id <stableBotId> --credential-key <chaveDoCofreDevolvidaPeloImportador> --id <stableSourceId> --name <displayName>\` e comprove em \`norvo-host-cli inbox status\` que exatamente este ID de origem está recebendo.`,
        CHOOSE_MOUNT,
        'Confirme bound=true com `norvo-host-cli inbox rooms <sourceId>`.',
        'Por fim, diga em palavras simples em qual conversa ele foi montado: minhas próprias mensagens diretas chegam direto nela, enquanto cada grupo e cada mensagem direta de outras pessoas ganha um tópico permanente abaixo dela. Para movê-lo depois, eu o monto pelo controle Conectores da conversa de destino, e a conversa antiga é desmontada automaticamente.',
      ].join(' '),

    addSourceAgentPrompt: [
      'Conecte uma nova origem de mensagens.',
      'Primeiro procure um template de Conector instanciado por conta. Se existir, siga esta ordem: a Skill da plataforma lista as instâncias → eu escolho uma → a credencial é importada de forma privada → você cria a instância do Conector e para aí.',
      CHOOSE_MOUNT,
      'Não crie uma origem estática para um template que já existe. Considere uma origem personalizada simples só quando nenhum template der suporte ao protocolo.',
    ].join(' '),

    connectAgentPrompt: ({ name, id, sourceId, skill }) =>
      [
        `Diagnostique a origem de mensagens existente "${name}" (ID do plugin: ${id}, ID exato da origem: ${sourceId}).`,
        `Primeiro ative a Skill \`${skill}\`. Não crie um Bot, não trate um ID de template como ID de instância e não modifique os arquivos do plugin instalado.`,
        'Inspecione exatamente esta origem e `norvo-host-cli inbox status`. Se for preciso recuperá-la, execute `norvo-host-cli inbox resume` só para este ID exato de origem e comprove que ela voltou a receber.',
      ].join(' '),

    mountAskAgentPrompt: ({ name, nameInCommand, sourceId }) =>
      [
        `O conector “${name}” ainda não está montado em nenhuma conversa, por isso as mensagens dele estão sendo rejeitadas.`,
        'Ative a Skill `norvo-inbox` e depois me pergunte onde montá-lo com um cartão de escolha (ferramenta `decision`, mode: choice) que ofereça, nesta ordem:',
        `1) “Um Wobba novo só para este conector (recomendado)” → \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\`;`,
        `2) “Esta conversa” → \`norvo-host-cli inbox bind ${sourceId}\`;`,
        `3) “Outra conversa” → pergunte qual e depois \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`.`,
        'Nunca escolha por mim.',
        `Depois confirme bound=true com \`norvo-host-cli inbox rooms ${sourceId}\` e me diga em uma frase onde ele foi montado e como as mensagens vão chegar.`,
      ].join(' '),

    connectorDeleteBotAgentPrompt: ({ platform, source, externalId, displayName }) =>
      [
        'Excluí só o Perfil de Conector local. Agora avalie se o Bot correspondente no fornecedor deve ser desativado ou excluído permanentemente.',
        `Plataforma: ${platform}; ID anterior do Conector: ${source}; ID externo estável do Bot: ${externalId}; nome de exibição: ${displayName}.`,
        `Ative a Skill \`norvo-inbox\` e a Skill da plataforma \`${platform}\`.`,
        'Faça um novo inventário dos Bots da plataforma, só para leitura, e confira exatamente este ID externo estável. Nunca use o Bot atual, o padrão ou o primeiro, e nunca leia nem mostre credenciais.',
        'Explique se a plataforma permite parar, despublicar ou excluir permanentemente e as consequências de cada opção. Peça que eu escolha explicitamente e confirme de novo antes de qualquer alteração no fornecedor.',
        'Se não for possível comprovar a identidade exata, pare sem tocar em nenhum outro Bot.',
      ].join(' '),
  },
  connectorMigration: {
    moveToSite: 'Mover para um site',
    noSites: 'Nenhum site disponível',
    noSitesHint:
      'Para funcionar 24 horas por dia, um conector precisa de um host de site seu. Crie um site em Sites: o Agente dele é instalado automaticamente, e então você pode mover este conector e a conversa para lá.',
    selectHost: 'Escolha o host do site',
    trustWarning:
      'Depois da mudança, esta conversa pode ler e gravar os arquivos do host e o conteúdo do site. Confira se você confia em todos os grupos e contatos conectados.',
    deliveryAndBillingHint:
      'O recebimento pausa por alguns segundos; a plataforma guarda as mensagens e as entrega depois. A mudança não tem custo extra, porque o site já é cobrado por mês.',
    deliveryGap:
      'O recebimento pausa por alguns segundos; a plataforma guarda as mensagens e as entrega depois.',
    title: ({ name }) => `Mover "${name}" para um site`,
    summary: ({ count, size }) =>
      `Mover ${count} ${plural({ count, singular: 'mensagem', plural: 'mensagens' })} (${size}). Um backup completo permanece nesta máquina; só o recebimento para.`,
    hostCapacity: ({ memory, used, capacity }) =>
      `${memory} GiB · ${used}/${capacity} conversas de conectores`,
    capacityWarning: ({ memory, capacity, used }) =>
      `Este host (${memory} GiB de RAM) é recomendado para até ${capacity} conversas de conectores e já hospeda ${used}. Adicionar mais pode deixar as respostas lentas.`,
  },
};
