import { PRODUCT_NAME } from '@/config/branding';
import type { shell as english } from '../en/shell';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { Translation } from '../textTable';

export const shell: Translation<typeof english> = {
  startupDiagnostic: {
    startFailed: ({ error }) => `L’app non si è avviata del tutto: ${error}`,
    daemonFailedTitle: 'Impossibile avviare il servizio locale in background',
    daemonKindBinaryNotFound:
      'Il file eseguibile integrato del servizio non è stato trovato. Di solito basta reinstallare l’app desktop.',
    daemonKindSpawnFailed:
      'Il sistema operativo non ha avviato il processo locale in background. Controlla i permessi e l’antivirus.',
    daemonKindSocketTimeout: 'Il processo locale è partito, ma il suo canale IPC non ha risposto in tempo.',
    daemonKindTimeout: 'La connessione al servizio locale richiede più tempo del previsto.',
    daemonLogPathLabel: ({ path }) => `File di log: ${path}`,
    daemonRetryButton: 'Riavvia il servizio locale',
    daemonRetryingButton: 'Riavvio in corso…',
    proxyRefusedTitle: 'Connessione tramite il proxy di sistema non riuscita',
    proxyRefusedHint: ({ server }) =>
      `Impossibile raggiungere ${server} tramite il proxy locale. L’app proxy / VPN potrebbe essersi chiusa mentre il proxy di sistema è ancora attivo. Riaprila o disattiva il proxy di sistema, poi riprova.`,
    serverUnreachableTitle: ({ server }) => `Impossibile connettersi a ${server}`,
    serverTimeoutHint: ({ server }) =>
      `La connessione a ${server} ha richiesto troppo tempo. Controlla la rete o il proxy, oppure cambia la regione del servizio.`,
    serverNetworkHint: ({ server }) =>
      `Impossibile stabilire una connessione di rete con ${server}. Controlla la connessione a Internet o il proxy, oppure cambia la regione del servizio.`,
    checkNetworkHint: 'Controlla la connessione a Internet o il proxy.',
    targetServerLabel: ({ server }) => `Server di destinazione: ${server}`,
    retryAction: 'Riprova',
    switchToGlobal: `Passa a Global (${GLOBAL_CLOUD_HOST})`,
    switchToCn: `Passa a Cina continentale (${CN_CLOUD_HOST})`,
    rawErrorLabel: 'Dettagli tecnici',
  },
  foreignDaemon: {
    title: 'Il servizio in background in uso non è quello di questa app',
    body: "Questa finestra usa un altro processo Norvo in background, avviato al di fuori dell'app. I plugin integrati e le correzioni potrebbero non corrispondere a questa versione.",
    pid: 'Processo',
    exe: 'Percorso',
    version: 'Versione',
    expectedExe: 'Percorso previsto',
    restart: 'Riavvia come servizio di questa app',
    restarting: 'Riavvio in corso…',
    restartFailed: 'Impossibile riavviare il servizio in background',
    reasonExe: 'File eseguibile diverso',
    reasonCommit: 'Build diversa',
    reasonPlugins: 'Plugin integrati mancanti',
    restartNote:
      'Il processo attuale verrà terminato. Se lo avvia un tuo launchd, systemd o script, potrebbe ripartire.',
  },
  updateBanner: {
    updateAvailable: 'Aggiornamento disponibile',
    pressToApply: "Premi per applicare l'aggiornamento.",
    whatsNew: 'Novità',
    seeLatest: 'Scopri gli ultimi aggiornamenti e miglioramenti',
    nativeUpdateAvailable: "Aggiornamento dell'app disponibile",
    tapToUpdateAppStore: "Vai all'App Store per installarlo.",
    tapToUpdatePlayStore: 'Vai al Play Store per installarlo.',
    desktopUpdateAvailable: 'Aggiornamento desktop disponibile',
    desktopUpdateSubtitle: ({ version }) =>
      version
        ? `La versione ${version} è pronta da installare`
        : 'Una nuova versione desktop è pronta da installare',
    downloadingGeneric: "Download dell'aggiornamento in corso...",
    downloading: ({ progress }) => `Download in corso... ${progress}%`,
    readyToRestart: 'Download completato. Riavvia per installare.',
    confirmUpdate: 'Installa',
    restartNow: 'Riavvia ora',
    forceNativeTitle: 'Aggiornamento obbligatorio',
    forceNativeBody: ({ version }) =>
      `Questa versione non è più supportata. ${version ? `Installa la versione ${version} o successiva` : 'Aggiorna'} per continuare.`,
    forceNativeAction: 'Aggiorna ora',
    forceOtaTitle: 'Aggiornamento importante pronto',
    forceOtaBody: 'È stato scaricato un aggiornamento importante. Riavvia per applicarlo e continuare.',
    forceOtaAction: 'Riavvia ora',
    forceOtaDownloading: 'Download di un aggiornamento importante...',
    forceRetry: 'Riprova',
    desktopInstallBlockedTitle: `Sposta ${PRODUCT_NAME} in Applicazioni per ricevere gli aggiornamenti`,
    desktopInstallBlockedBody: `${PRODUCT_NAME} è in esecuzione da una posizione in cui non può aggiornarsi. Chiudi ${PRODUCT_NAME}, trascinalo nella cartella Applicazioni e aprilo da lì.`,
    desktopInstallDetails: 'Dettagli',
    desktopInstallReasonMountedVolume: 'In esecuzione dall’immagine disco montata (DMG)',
    desktopInstallReasonAppTranslocation:
      'In esecuzione da una posizione temporanea assegnata da macOS (App Translocation)',
    desktopInstallReasonReadOnlyVolume: 'In esecuzione da un volume di sola lettura',
    desktopInstallReasonExternalVolume: 'In esecuzione da un disco esterno',
    desktopInstallReasonNotWritable: `La cartella di ${PRODUCT_NAME} non è scrivibile`,
    desktopRemoteUpgradeBlocked: `Impossibile aggiornare da remoto: su quella macchina sposta ${PRODUCT_NAME} in Applicazioni e riaprilo`,
    desktopUpdateNotApplied: 'L’aggiornamento non è stato applicato',
    desktopUpdateNotAppliedBody: ({ expected, actual }) =>
      `Tentato l’aggiornamento a ${expected}, ma ${PRODUCT_NAME} si è riavviato con ${actual}.`,
    desktopUpdateNotAppliedReason: ({ reason }) => `Motivo: ${reason}`,
    desktopUpdateRetry: 'Riprova',
  },
  changelog: {
    version: ({ version }) => `Versione ${version}`,
    noEntriesAvailable: 'Ancora nessuna nota di rilascio',
  },
  commandPalette: {
    placeholder: 'Digita un comando o cerca…',
    newSession: 'Nuova conversazione',
    newSessionHint: 'Inizia una nuova conversazione',
    sessions: 'Conversazioni',
    allSessions: 'Vedi tutte le conversazioni',
    allSessionsHint: 'Sfoglia la cronologia delle chat',
    settingsHint: 'Configura le tue preferenze',
    navigation: 'Navigazione',
    accountHint: 'Gestisci il tuo account',
    connectDevice: 'Collega dispositivo',
    connectDeviceHint: 'Collega un nuovo dispositivo dal web',
    switchSession: 'Passa alla conversazione',
    recentSessions: 'Conversazioni recenti',
    signOutHint: 'Esci dal tuo account',
    system: 'Sistema',
    developerMenu: 'Menu sviluppatore',
    developerHint: 'Apri gli strumenti per sviluppatori',
    developer: 'Sviluppatore',
    sessionName: ({ id }) => `Conversazione ${id}`,
    general: 'Generali',
    results: 'Risultati',
  },
  shortcuts: {
    screenTitle: 'Scorciatoie da tastiera',
    entrySubtitle: 'Vedi e personalizza le scorciatoie da tastiera',
    footer: 'Alcune scorciatoie si possono attivare o disattivare. Su Windows e Linux ⌘ corrisponde a Ctrl.',
    unavailableTitle: 'Nessuna scorciatoia da tastiera su questo dispositivo',
    unavailableFooter: "Le scorciatoie da tastiera sono disponibili nell'app web e desktop.",
    categories: { composer: 'Compositore', session: 'Sessione', navigation: 'Navigazione' },
    items: {
      enterToSend: {
        title: 'Invia messaggio',
        description: 'Premi Invio per inviare. Se disattivata, Invio va a capo e ⌘+Invio invia.',
      },
      steerSend: {
        title: 'Inserisci nel turno in corso',
        description:
          'Invia prima il testo del compositore. Se è vuoto, inserisce i messaggi in coda in ordine FIFO.',
      },
      cyclePermissionMode: {
        title: 'Cambia modalità di autorizzazione',
        description:
          'Passa tra le modalità di autorizzazione (predefinita, piano, accetta modifiche, …) senza lasciare il compositore.',
      },
      abortTurn: { title: "Ferma l'agente", description: 'Interrompe il turno in corso.' },
      commandPalette: {
        title: 'Tavolozza dei comandi',
        description: 'Apre la tavolozza rapida dei comandi.',
      },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }) => `Account: ${name}` },
  review: {
    enjoyingApp: "Ti piace l'app?",
    feedbackPrompt: 'Ci farebbe piacere sapere cosa ne pensi.',
    yesILoveIt: 'Sì, mi piace molto',
    notReally: 'Non proprio',
  },
  demo: {
    banner: 'Modalità demo. Accedi per sbloccare tutte le funzioni.',
    subtitle: 'Una demo del tuo assistente AI',
    emptyDescription: 'Invia un messaggio per vedere come funziona Norvo.',
    inputPlaceholder: 'Chiedimi qualsiasi cosa...',
    modeLabel: 'Demo',
  },
};
