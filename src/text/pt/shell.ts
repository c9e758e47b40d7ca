/** The frame around every screen: its start, banners, updates and commands. */
import { PRODUCT_NAME } from '@/config/branding';
import type { shell as english } from '../en/shell';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { Translation } from '../textTable';

export const shell: Translation<typeof english> = {
  startupDiagnostic: {
    startFailed: ({ error }) => `O aplicativo não iniciou por completo: ${error}`,
    daemonFailedTitle: 'Não foi possível iniciar o serviço local em segundo plano',
    daemonKindBinaryNotFound:
      'O executável integrado do serviço não foi encontrado. Reinstalar o aplicativo costuma resolver.',
    daemonKindSpawnFailed:
      'O sistema operacional recusou iniciar o processo local em segundo plano. Confira as permissões e o antivírus.',
    daemonKindSocketTimeout: 'O serviço iniciou, mas o canal IPC local não respondeu a tempo.',
    daemonKindTimeout: 'A conexão com o serviço local em segundo plano está demorando mais que o esperado.',
    daemonLogPathLabel: ({ path }) => `Arquivo de log: ${path}`,
    daemonRetryButton: 'Reiniciar o serviço local',
    daemonRetryingButton: 'Reiniciando…',
    proxyRefusedTitle: 'A conexão pelo proxy do sistema falhou',
    proxyRefusedHint: ({ server }) =>
      `Não foi possível acessar ${server} pelo proxy local. O aplicativo de proxy / VPN pode ter sido fechado com o proxy do sistema ainda ativo. Abra-o de novo ou desative o proxy do sistema e tente novamente.`,
    serverUnreachableTitle: ({ server }) => `Não é possível conectar a ${server}`,
    serverTimeoutHint: ({ server }) =>
      `A conexão com ${server} demorou demais. Confira a rede ou o proxy, ou mude a região do serviço.`,
    serverNetworkHint: ({ server }) =>
      `Não foi possível estabelecer uma conexão de rede com ${server}. Confira a internet ou o proxy, ou mude a região do serviço.`,
    checkNetworkHint: 'Confira a internet ou o proxy.',
    targetServerLabel: ({ server }) => `Servidor de destino: ${server}`,
    retryAction: 'Tentar novamente',
    switchToGlobal: `Mudar para Global (${GLOBAL_CLOUD_HOST})`,
    switchToCn: `Mudar para China Continental (${CN_CLOUD_HOST})`,
    rawErrorLabel: 'Detalhes técnicos',
  },
  foreignDaemon: {
    title: 'O serviço em segundo plano em uso não é o deste aplicativo',
    body: 'Outro processo do Norvo, iniciado fora deste aplicativo, atende esta janela. Os plugins integrados e as correções podem não corresponder a esta versão.',
    pid: 'Processo',
    exe: 'Caminho',
    version: 'Versão',
    expectedExe: 'Caminho esperado',
    restart: 'Reiniciar com o serviço deste aplicativo',
    restarting: 'Reiniciando…',
    restartFailed: 'Não foi possível reiniciar o serviço em segundo plano',
    reasonExe: 'Executável diferente',
    reasonCommit: 'Build diferente',
    reasonPlugins: 'Faltam plugins integrados',
    restartNote:
      'Isso encerra esse processo. Se ele foi iniciado por um launchd/systemd/script seu, pode ser iniciado de novo.',
  },
  updateBanner: {
    updateAvailable: 'Atualização disponível',
    pressToApply: 'Pressione para aplicar a atualização.',
    whatsNew: 'Novidades',
    seeLatest: 'Veja as últimas atualizações e melhorias',
    nativeUpdateAvailable: 'Atualização do aplicativo disponível',
    tapToUpdateAppStore: 'Toque para atualizar na App Store.',
    tapToUpdatePlayStore: 'Toque para atualizar na Play Store.',
    desktopUpdateAvailable: 'Atualização do desktop disponível',
    desktopUpdateSubtitle: ({ version }) =>
      version
        ? `A versão ${version} está pronta para instalar`
        : 'Uma nova versão do desktop está pronta para instalar',
    downloadingGeneric: 'Baixando a atualização…',
    downloading: ({ progress }) => `Baixando... ${progress}%`,
    readyToRestart: 'Atualização baixada. Reinicie para concluir a instalação.',
    confirmUpdate: 'Instalar',
    restartNow: 'Reiniciar agora',
    forceNativeTitle: 'Atualização necessária',
    forceNativeBody: ({ version }) =>
      `Esta versão não é mais suportada. ${version ? `Instale a versão ${version} ou posterior` : 'Atualize'} para continuar.`,
    forceNativeAction: 'Atualizar agora',
    forceOtaTitle: 'Atualização importante pronta',
    forceOtaBody: 'Uma atualização importante foi baixada. Reinicie para aplicá-la e continuar.',
    forceOtaAction: 'Reiniciar agora',
    forceOtaDownloading: 'Baixando uma atualização importante…',
    forceRetry: 'Tentar novamente',
    desktopInstallBlockedTitle: `Mova o ${PRODUCT_NAME} para Aplicativos para receber atualizações`,
    desktopInstallBlockedBody: `O ${PRODUCT_NAME} está em execução em um local onde não consegue se atualizar. Feche o ${PRODUCT_NAME}, arraste-o para a pasta Aplicativos e abra-o de lá.`,
    desktopInstallDetails: 'Detalhes',
    desktopInstallReasonMountedVolume: 'Em execução a partir da imagem de disco montada (DMG)',
    desktopInstallReasonAppTranslocation:
      'Em execução a partir de um local temporário definido pelo macOS (App Translocation)',
    desktopInstallReasonReadOnlyVolume: 'Em execução a partir de um volume somente leitura',
    desktopInstallReasonExternalVolume: 'Em execução a partir de um disco externo',
    desktopInstallReasonNotWritable: `A pasta do ${PRODUCT_NAME} não permite gravação`,
    desktopRemoteUpgradeBlocked: `Não é possível atualizar remotamente. Nessa máquina, mova o ${PRODUCT_NAME} para Aplicativos e abra-o de novo.`,
    desktopUpdateNotApplied: 'A atualização não teve efeito',
    desktopUpdateNotAppliedBody: ({ expected, actual }) =>
      `Tentamos atualizar para ${expected}, mas o ${PRODUCT_NAME} reiniciou na versão ${actual}.`,
    desktopUpdateNotAppliedReason: ({ reason }) => `Motivo: ${reason}`,
    desktopUpdateRetry: 'Tentar novamente',
  },
  changelog: {
    version: ({ version }) => `Versão ${version}`,
    noEntriesAvailable: 'Nenhuma nota de versão ainda',
  },
  commandPalette: {
    placeholder: 'Digite um comando ou pesquise...',
    newSession: 'Nova sessão',
    newSessionHint: 'Inicia uma nova sessão de chat',
    sessions: 'Sessões',
    allSessions: 'Ver todas as sessões',
    allSessionsHint: 'Percorra o histórico de chat',
    settingsHint: 'Configure suas preferências',
    navigation: 'Navegação',
    accountHint: 'Gerencie sua conta',
    connectDevice: 'Conectar dispositivo',
    connectDeviceHint: 'Conecta um novo dispositivo pela web',
    switchSession: 'Mudar para a sessão',
    recentSessions: 'Sessões recentes',
    signOutHint: 'Sai da sua conta',
    system: 'Sistema',
    developerMenu: 'Menu de desenvolvedor',
    developerHint: 'Acesse as ferramentas de desenvolvedor',
    developer: 'Desenvolvedor',
    sessionName: ({ id }) => `Sessão ${id}`,
    general: 'Geral',
    results: 'Resultados',
  },
  shortcuts: {
    screenTitle: 'Atalhos de teclado',
    entrySubtitle: 'Veja e personalize os atalhos de teclado',
    footer: 'Alguns atalhos podem ser ativados ou desativados. ⌘ aparece como Ctrl no Windows e no Linux.',
    unavailableTitle: 'Nenhum atalho de teclado neste dispositivo',
    unavailableFooter: 'Os atalhos de teclado estão disponíveis no aplicativo web e desktop.',
    categories: { composer: 'Editor de mensagem', session: 'Sessão', navigation: 'Navegação' },
    items: {
      enterToSend: {
        title: 'Enviar mensagem',
        description:
          'Pressione Enter para enviar. Se estiver desativado, Enter insere uma quebra de linha e ⌘+Enter envia.',
      },
      steerSend: {
        title: 'Enviar ao turno em andamento',
        description:
          'Envia primeiro o que está no editor de mensagem. Com o editor vazio, envia as mensagens da fila em ordem FIFO.',
      },
      cyclePermissionMode: {
        title: 'Alternar modo de permissão',
        description:
          'Alterna entre os modos de permissão (padrão, plano, aceitar edições, …) sem sair do editor de mensagem.',
      },
      abortTurn: { title: 'Parar o agente', description: 'Interrompe o turno em andamento.' },
      commandPalette: { title: 'Paleta de comandos', description: 'Abre a paleta de comandos rápidos.' },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }) => `Conta: ${name}` },
  review: {
    enjoyingApp: 'Está gostando do aplicativo?',
    feedbackPrompt: 'Adoraríamos receber seu feedback.',
    yesILoveIt: 'Sim, adoro',
    notReally: 'Não muito',
  },
  demo: {
    banner: 'Modo de demonstração. Entre para liberar todos os recursos.',
    subtitle: 'Demonstração do assistente de IA',
    emptyDescription: 'Envie uma mensagem para ver como o Norvo funciona.',
    inputPlaceholder: 'Pergunte o que quiser...',
    modeLabel: 'Demo',
  },
};
