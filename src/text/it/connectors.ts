import type { connectors as english } from '../en/connectors';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

/** How an agent has the user choose where a new connector delivers its messages. */
const CHOOSE_CONVERSATION = `Quando riceve, va assegnato a una conversazione, perché un connettore non assegnato rifiuta i suoi messaggi; ma a quale, lo decido io. Se l'ho già detto in questa richiesta, fai così. Altrimenti chiedimelo una volta sola con una scheda di scelta (strumento \`decision\`, mode: choice) che offra, in quest'ordine: 1) «Un nuovo Wobba solo per questo connettore (consigliato)» → \`norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>\`; 2) «Questa conversazione» → \`norvo-host-cli inbox bind <sourceId>\`; 3) «Un'altra conversazione» → chiedimi quale, poi \`norvo-host-cli inbox bind <sourceId> <sessionId>\`. Non scegliere mai al posto mio, e non elencare né scegliere altre conversazioni di tua iniziativa.`;

export const connectors: Translation<typeof english> = {
  connectors: {
    title: 'Connettori',
    tabConnectors: 'Connettori',
    tabMounted: 'Assegnati',
    recommended: 'Consigliati',
    connectedHeader: ({ count }) => `Collegati · ${count}`,
    allAvailable: 'Tutti i connettori',
    searchPlaceholder: 'Cerca connettori',
    noMatch: 'Nessun connettore corrispondente',
    empty: 'Ancora niente da collegare',
    categoryAll: 'Tutti',
    catIphone: 'iPhone',
    catProductivity: 'Produttività',
    catCommunication: 'Messaggistica',
    catData: 'Dati',
    catDev: 'Sviluppo',
    catLife: 'Vita quotidiana',
    catOther: 'Altro',
    abilityUse: 'Utilizzabile',
    abilityReceive: 'Riceve messaggi',
    stateAttention: 'Richiede attenzione',
    statePaused: 'In pausa',
    stateConnected: 'Collegato',
    stateAvailable: 'Non collegato',
    stateComingSoon: 'In arrivo',
    stateUnavailable: 'Non disponibile su questo dispositivo',
    allowed: 'Consentito',
    stateNotAllowed: 'Non consentito',
    stateDenied: 'Negato',
    openSettings: 'Apri impostazioni',
    unverified: 'Non verificato',
    connect: 'Collega',
    advanced: 'Impostazioni avanzate',
    directoryNote: 'Da un elenco pubblico. Norvo non lo ha ancora provato.',
    directoryConnectPrompt: 'Collega con un Wobba',
    extensionsHint: 'Le piattaforme di messaggistica e i servizi MCP ora si trovano in Connettori.',
    typeLabel: ({ platform }) => `Connettore ${platform}`,
    iphoneFooter:
      'Puoi revocare qualsiasi permesso nelle impostazioni del telefono in ogni momento. Un Wobba legge solo quando glielo chiedi e domanda prima di scrivere.',
    usableTitle: 'Cosa può fare un Wobba:',
    usableFooter:
      'Le consultazioni partono subito. Ciò che aggiunge o modifica dati segue la modalità di autorizzazione della conversazione.',
    iphoneNeedsPhone:
      "Per gestirlo apri Norvo sull'iPhone. Solo lì il sistema può chiederti l'autorizzazione.",
    calendarName: 'Calendario',
    calendarDesc: 'Vede e aggiunge eventi',
    remindersName: 'Promemoria',
    remindersDesc: 'Vede, aggiunge e completa promemoria',
    contactsName: 'Contatti',
    contactsDesc: 'Trova le persone',
    locationName: 'Posizione',
    locationDesc: 'Sa dove ti trovi quando lo chiedi',
    alarmsName: 'Sveglie',
    alarmsDesc: 'Crea, vede e annulla sveglie e timer',
    homeName: 'Casa',
    homeDesc: 'Vede e comanda luci e prese',
    healthName: 'Apple Salute',
    healthDesc: 'Legge passi e sonno da Apple Salute, non scrive mai',
    toolCalendarRead: 'Vedere eventi',
    toolCalendarWrite: 'Aggiungere un evento',
    toolRemindersRead: 'Vedere promemoria',
    toolRemindersCreate: 'Aggiungere un promemoria',
    toolRemindersComplete: 'Completare un promemoria',
    toolContactsSearch: 'Cercare contatti',
    toolLocationCurrent: "Conoscere la tua posizione attuale, solo mentre l'app è aperta",
    toolAlarmsList: 'Vedere sveglie e timer impostati da Norvo',
    toolAlarmsSet: 'Creare una sveglia o un timer',
    toolAlarmsCancel: 'Annullare una sveglia o un timer',
    toolHomeList: 'Vedere gli accessori di casa e il loro stato',
    toolHomeSet: 'Comandare luci e prese e regolare la luminosità, mai serrature o porte',
    toolHealthSteps: 'Leggere i passi',
    toolHealthSleep: 'Leggere il sonno',
    healthAskedByAgent:
      "Per rispondere alla tua domanda, l'agente ha bisogno di leggere i dati di Apple Salute.",
    healthSheetBody:
      "Norvo legge passi e sonno solo per rispondere alle domande che fai all'agente. Non scrive nulla in Apple Salute e non invia nulla a fini pubblicitari.",
    healthSheetReads: 'Legge: passi, sonno',
    healthSheetDetail:
      "I dati vanno solo all'agente sul tuo computer. I nostri server non li raccolgono. Vengono letti solo quando lo chiedi, mai in background.",
    healthSheetStatus: 'Stato',
    healthStateAsked: "L'accesso è stato richiesto. Puoi modificarlo voce per voce sull'iPhone.",
    healthManageHint:
      'In iOS, da Impostazioni > Privacy e sicurezza > Salute > Norvo, puoi attivare o disattivare passi e sonno.',
    healthStateUnavailable: 'Apple Salute non è disponibile su questo dispositivo.',
    healthStateNotAsked: 'Non autorizzato',
    healthNotNow: 'Non ora',
    healthAuthorize: 'Autorizza',
    healthManage: 'Gestisci',
  },
  inbox: {
    headerSourcesTitle: 'Connettori assegnati',
    headerMountAction: 'Assegna un connettore…',
    headerSourcesEmpty: 'Nessun connettore è assegnato a questa conversazione',
    emptyTitle: 'La tua posta in arrivo è vuota',
    emptyDescription: 'Aggiungi amici per iniziare a condividere conversazioni.',
    updates: 'Novità',
    roomsTab: 'Conversazioni assegnate',
    sourceSessionLink: 'Assegnato a una conversazione →',
    sourceUnbind: 'Rimuovi da questa conversazione',
    sourceUnbindConfirmTitle: ({ name }) => `Rimuovere «${name}» dalla conversazione?`,
    sourceUnbindConfirmBody:
      'Questa conversazione non riceverà più messaggi dal connettore. Il connettore resta in ascolto, ma rifiuta i nuovi messaggi finché non viene assegnato di nuovo a una conversazione.',
    sourceUnbindAction: 'Rimuovi',
    mountPickerTitle: 'Assegna un connettore a questa conversazione',
    mountPickerEmpty: "Non c'è alcun connettore da assegnare. Prima aggiungine uno nella pagina Connettori.",
    mountPickerUnmountedGroup: 'Pronti da assegnare',
    mountPickerMountedElsewhereGroup: 'Assegnati altrove: se ne scegli uno, si sposta qui',
    mountPickerBoundHint: ({ session }) => `assegnato a «${session}»`,
    mountConfirmTitle: ({ name }) => `Assegnare «${name}» a questa conversazione?`,
    mountConfirmBody: "I suoi messaggi arriveranno in questa conversazione e avvieranno da soli l'agente.",
    mountConfirmMoveWarn: ({ name, session }) =>
      `«${name}» ora è assegnato a «${session}». Quella conversazione non ne riceverà più i nuovi messaggi.`,
    mountConfirmPermissionWarn:
      '⚠️ Questa conversazione ha autorizzazioni ampie. Messaggi esterni non attendibili guideranno un agente che può eseguire comandi. Valuta di ridurre prima le autorizzazioni.',
    mountAction: 'Assegna',
    mountFailed: 'Impossibile assegnare il connettore',
    stillMounted: ({ name }) =>
      `I messaggi di «${name}» continuano ad arrivare in questa conversazione. Riprova.`,
    mountDone: ({ name }) => `«${name}» è assegnato. I suoi messaggi ora arrivano in questa conversazione.`,
    seeAll: 'Vedi tutti',
    sourcesTitle: 'Fonti di messaggi',
    manageSources: 'Gestisci fonti di messaggi',
    sourcesSubtitleSimple:
      'Ogni plugin connettore gestisce la propria connessione. I messaggi diretti e le menzioni del bot arrivano subito nella conversazione a cui è assegnato il connettore, e ogni gruppo vi ha un proprio thread permanente.',
    availableSources: 'Fonti di messaggi',
    customSources: 'Altre fonti collegate',
    subscriptionsEmpty: 'Ancora nessuna sottoscrizione personalizzata',
    addSubscription: 'Aggiungi sottoscrizione personalizzata',
    mountedEmpty: 'Ancora nessun connettore assegnato',
    mountedEmptyHint:
      "Un connettore consegna i messaggi solo alla conversazione a cui è assegnato. Fino ad allora rifiuta ciò che arriva. Assegnane uno dal comando Connettori di una conversazione, oppure lascia che lo faccia l'agente durante la configurazione.",
    mountedSummary: ({ count, platforms }) =>
      `${count} ${plural({ count, singular: 'connettore', plural: 'connettori' })} · ${platforms}`,
    mountedSummaryCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'connettore', plural: 'connettori' })}`,
    mountedExpand: 'Mostra',
    mountedCollapse: 'Nascondi',
    unmountAllConfirmTitle: ({ source }) => `Rimuovere «${source}» da questa conversazione?`,
    unmountManyConfirmTitle: ({ count, conversation }) =>
      `Rimuovere ${count} connettori da «${conversation}»?`,
    unmountAllConfirmBody:
      'La conversazione e la sua cronologia restano. I connettori rimangono in ascolto, ma rifiutano i nuovi messaggi finché non vengono assegnati di nuovo.',
    unmountAllAction: 'Rimuovi tutti',
    detailStatusTitle: 'Stato',
    detailReception: 'Ricezione',
    detailStopReceiving: 'Interrompi ricezione',
    detailMountTitle: 'Conversazione assegnata',
    detailMountFooter:
      'I messaggi arrivano solo alla conversazione a cui è assegnato questo connettore. Senza conversazione vengono rifiutati.',
    detailMountedOn: 'Conversazione',
    detailOpenConversation: 'Apri',
    detailUnmountedHint: 'Non assegnato: ciò che arriva viene rifiutato',
    detailGroupTitle: 'Messaggi di gruppo',
    detailGroupReceive: 'Riceve',
    detailPermissionTitle: 'Autorizzazioni',
    detailPermissionMode: 'Modalità di autorizzazione',
    detailPermissionFooter:
      "Ciò che l'agente può fare con questi messaggi dipende dalla modalità di autorizzazione della conversazione. Cambiala lì.",
    detailManageTitle: 'Gestisci',
    sourceActionResume: 'Riprendi ricezione',
    sourceActionDiagnose: "Chiedi all'agente",
    sourceActionMount: 'Assegna…',
    sourceActionConnect: 'Collega',
    sourceActionOpen: 'Apri conversazione',
    groupAllTitle: 'Tutti i messaggi',
    groupAllOn: 'Attivo',
    groupAllOff: 'Solo @ e messaggi diretti',
    groupAllHint:
      "Con «Tutti i messaggi», un piccolo modello legge prima ogni messaggio: l'agente si attiva solo per ciò che richiede il tuo intervento, le novità utili restano come contesto e le chiacchiere vengono ignorate.",
    groupAllPromptTitle: 'Ricevere anche i messaggi di gruppo che non menzionano il bot con @?',
    groupAllToday: ({ received, woken, noted }) =>
      `Oggi: ${received} ricevuti · ${woken} hanno attivato l'agente · ${noted} conservati`,
    groupAllNoModel:
      "Il modello decisionale non è disponibile, quindi nei gruppi l'agente risponde solo se menzionato. Impostalo in Impostazioni › Modello decisionale.",
    migrateVaultStillLocked:
      'Il vault è ancora bloccato. Controlla la passphrase digitata nel terminale e riprova.',
    migrateNoCredential:
      'Il vault non contiene credenziali del bot per questa fonte. Collegala di nuovo, poi sposta la conversazione.',
    migrateWorkspaceMismatch:
      'Questa conversazione lavora in una cartella propria, ma si sposta solo il workspace della fonte: il prompt di progetto e la memoria privata resterebbero indietro. Assegna il connettore a una conversazione che lavora nel workspace della fonte, oppure prima sposta lì quei file.',
    sourceStatusUnmountedShort: 'Non assegnato',
    sourceStatusListening: 'In ascolto',
    sourceStatusReconnecting: 'Riconnessione in corso',
    sourceStatusPaused: 'Fermo',
    sourceStatusNotEnabled: 'Non attivo',
    sourceStatusConnecting: 'Connessione in corso',
    sourceStatusNotInstalled: 'Non installato',
    sourceStatusNotConnected: 'Accesso non effettuato',
    sourceStatusChecking: 'Verifica in corso',
    sourceStatusAwaitingFirstMessage: 'In ascolto, ma non assegnato: i messaggi vengono rifiutati',
    sourceNextPollHint: ({ minutes }) =>
      minutes === 0 ? 'Prossimo controllo adesso' : `Prossimo controllo tra circa ${minutes} min`,
    sourceUnboundRejected: ({ count, time }) =>
      `${count} ${plural({ count, singular: 'messaggio non consegnato', plural: 'messaggi non consegnati' })} perché il connettore non è assegnato · ultimo ${time}`,
    sourceActionResumeShort: 'Riprendi',
    tabAvailable: 'Disponibili',
    tabConnected: 'Collegati',
    searchConnectors: 'Cerca connettori',
    searchNoMatch: 'Nessun connettore corrispondente',
    connectedEmpty: 'Ancora nessun connettore. Collegane uno da «Disponibili».',
    groupPlatforms: 'Piattaforme',
    groupOtherSources: 'Altre fonti',
    connectAction: 'Collega',
    addCustomOption: "Un'altra fonte",
    addCustomOptionHint: 'Non è in elenco? Un agente la configura con te',
    addSourceSimpleHint:
      "Quando il connettore è attivo, l'agente chiede dove metterlo: in un nuovo Wobba, in questa conversazione o in un'altra. Puoi spostarlo in seguito dal comando Connettori di qualsiasi conversazione.",
    addSourcePickerTitle: 'Scegli una piattaforma di messaggistica',
    addSourcePickerHint:
      "Scegli una piattaforma. L'agente mostrerà i bot già gestiti dal suo strumento da riga di comando sul computer, e tu sceglierai quale collegare.",
    addAccountOptionHint: ({ label }) => `Aggiungi ${label}`,
    addConnectorAccountHint: ({ platform }) => `Collega il tuo account ${platform}`,
    addConnectorBotHint: ({ platform }) => `Scegli o crea un bot ${platform}`,
    disconnectConfirmTitle: 'Interrompere la ricezione?',
    disconnectConfirmMessage: ({ name }) =>
      `Da «${name}» non arriveranno più messaggi. Il connettore, la sua conversazione e la cronologia restano, e puoi riprendere in seguito.`,
    disconnect: 'Disconnetti',
    disconnectFailed: 'Impossibile interrompere la ricezione. Aggiorna e riprova.',
    resumeFailed: 'Impossibile riprendere la ricezione. Aggiorna e riprova.',
    unmountAllFailed: 'Impossibile rimuovere dalla conversazione',
    groupAllFailed: 'Impossibile cambiare quali messaggi di gruppo arrivano',
    connectorRenameTitle: 'Rinomina connettore',
    connectorRenameMessage: ({ source, externalId }) =>
      `Scegli un nome visualizzato. L'ID del connettore (${source}) e l'ID del bot (${externalId}) restano gli stessi.`,
    connectorRenamePlaceholder: 'Nome visualizzato del connettore',
    connectorRenameEmpty: 'Il nome visualizzato non può essere vuoto.',
    connectorRenameFailed: 'Impossibile rinominare il connettore',
    connectorRenameCloudBlockedTitle: "Questo connettore appartiene a un'altra macchina",
    connectorRenameCloudBlockedBody:
      'È stato spostato su un host di sito ed è in ascolto lì. Rinominalo su quella macchina.',
    connectorDeleteConfirmTitle: ({ name }) =>
      `Eliminare definitivamente il profilo del connettore «${name}»?`,
    connectorDeleteConfirmBody: ({ platform, source, externalId, listener, session, credential }) =>
      `Piattaforma: ${platform}
ID del connettore: ${source}
ID del bot: ${externalId}
${listener}
${session}
${credential}

L'eliminazione interrompe l'ascolto su questa macchina, rimuove il connettore dalla conversazione e cancella il riferimento alle sue credenziali. La conversazione e la sua cronologia restano. Resta anche il valore nel vault, così non vanno perse credenziali condivise o recuperabili. Il bot presso il provider non viene eliminato.`,
    connectorDeleteListenerState: ({ state }) => `Ascolto su questa macchina: ${state}`,
    connectorDeleteSessionBound: ({ session }) => `Conversazione assegnata: ${session} (non viene eliminata)`,
    connectorDeleteSessionUnbound: 'Conversazione assegnata: nessuna',
    connectorDeleteCredentialConfigured: 'Credenziali: configurate (il valore resta nel vault)',
    connectorDeleteCredentialMissing: 'Credenziali: non configurate',
    connectorDeleteAction: 'Elimina profilo del connettore',
    connectorDeleteFailed: 'Impossibile eliminare il profilo del connettore',
    connectorDeleteCloudBlockedTitle: "Questo connettore appartiene a un'altra macchina",
    connectorDeleteCloudBlockedBody: ({ status }) =>
      `È stato spostato su un host di sito ed è in ascolto lì (${status}). Eliminalo su quella macchina invece di rimuovere il profilo conservato qui.`,
    connectorDeleteDoneTitle: 'Profilo del connettore eliminato',
    connectorDeleteDoneBody: ({ platform, externalId }) =>
      `Il profilo su questa macchina non c'è più, ma il bot su ${platform} esiste ancora (ID esterno: ${externalId}). Vuoi che un agente controlli proprio questo bot e ti aiuti a fermarlo o eliminarlo? Vedrai la richiesta prima di inviarla.`,
    connectorDeleteBotCleanupAction: "Chiedi all'agente",

    addAccountAgentPrompt: ({ templateId, pluginId, skill }) =>
      [
        `Aggiungi un connettore bot dal modello «${templateId}» (proprietario del modello: ${pluginId}).`,
        `Attiva prima la skill generale norvo-inbox, poi la skill della piattaforma ${skill}.`,
        "Elenca, in sola lettura, tutti gli utenti o profili e tutti i bot gestiti dallo strumento da riga di comando della piattaforma con l'accesso locale, con il nome e l'ID esterno stabile di ogni bot, e fammene scegliere uno. Non prendere mai per impostazione predefinita il primo bot o quello attuale. Chiedimi conferma prima di creare un nuovo bot.",
        "Salva l'insieme completo delle credenziali del bot scelto solo tramite l'importatore privato della skill della piattaforma, sotto una chiave del vault propria di questa istanza. Non leggere né dividere mai le credenziali a mano, e non lasciare mai che compaiano in chiaro nella chat, negli argomenti dei comandi, nei log o nell'output normale degli strumenti.",
        `Poi crea o riusa l'istanza con \`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <lower-case-label-without-secrets> --external-id <stableBotId> --credential-key <vaultKeyFromTheImporter> --id <stableSourceId> --name <displayName>\`, e dimostra con \`norvo-host-cli inbox status\` che proprio questo ID della fonte sta ricevendo.`,
        CHOOSE_CONVERSATION,
        'Conferma bound=true con `norvo-host-cli inbox rooms <sourceId>`.',
        "Poi dimmi con parole semplici a quale conversazione è assegnato: i miei messaggi diretti arrivano in quella conversazione, mentre ogni gruppo e ogni messaggio diretto di altre persone ha lì un proprio thread permanente. Per spostarlo in seguito, lo assegno dal comando Connettori dell'altra conversazione, e da qui viene rimosso automaticamente.",
      ].join(' '),

    addSourceAgentPrompt: [
      'Collega una nuova fonte di messaggi.',
      "Cerca prima un modello di connettore che si configura per account. Se c'è, procedi così: la skill della piattaforma elenca le istanze → io ne scelgo una → le sue credenziali vengono importate in privato → tu crei l'istanza del connettore, e ti fermi lì.",
      CHOOSE_CONVERSATION,
      'Non creare mai una fonte statica dove esiste un modello. Valuta una fonte leggera fatta da noi solo se nessun modello supporta il protocollo.',
    ].join(' '),

    connectAgentPrompt: ({ name, id, sourceId, skill }) =>
      [
        `Fai la diagnosi della fonte di messaggi esistente «${name}» (ID del plugin: ${id}, ID esatto della fonte: ${sourceId}).`,
        `Attiva prima la skill ${skill}. Non creare bot, non scambiare l'ID di un modello per l'ID di un'istanza e non toccare i file installati del plugin.`,
        'Esamina proprio questa fonte e `norvo-host-cli inbox status`. Se va ripristinata, esegui `norvo-host-cli inbox resume` solo per questo ID esatto della fonte, e conferma che alla fine riceve.',
      ].join(' '),

    mountAskAgentPrompt: ({ name, nameInCommand, sourceId }) =>
      [
        `Il connettore «${name}» non è ancora assegnato ad alcuna conversazione, quindi i suoi messaggi vengono rifiutati.`,
        "Attiva la skill norvo-inbox, poi chiedimi a quale conversazione assegnarlo con una scheda di scelta (strumento `decision`, mode: choice) che offra, in quest'ordine:",
        `1) «Un nuovo Wobba solo per questo connettore (consigliato)» → \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\`;`,
        `2) «Questa conversazione» → \`norvo-host-cli inbox bind ${sourceId}\`;`,
        `3) «Un'altra conversazione» → chiedimi quale, poi \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`.`,
        'Non scegliere mai al posto mio.',
        `Alla fine conferma bound=true con \`norvo-host-cli inbox rooms ${sourceId}\`, e dimmi in una frase a quale conversazione è assegnato e come arriveranno i suoi messaggi.`,
      ].join(' '),

    connectorDeleteBotAgentPrompt: ({ platform, source, externalId, displayName }) =>
      [
        'Ho eliminato solo il profilo locale di un connettore. Ora valuta se il suo bot presso il provider vada messo offline o eliminato definitivamente.',
        `Piattaforma: ${platform}; ID precedente del connettore: ${source}; ID esterno stabile del bot: ${externalId}; nome visualizzato: ${displayName}.`,
        `Attiva la skill norvo-inbox e la skill della piattaforma ${platform}.`,
        'Elenca di nuovo, in sola lettura, i bot della piattaforma e trova proprio questo ID esterno stabile. Non usare mai il bot attuale, quello predefinito o il primo, e non leggere né mostrare mai le credenziali.',
        'Spiega se la piattaforma permette di fermare, ritirare dalla pubblicazione o eliminare il bot, e che cosa comporta ciascuna scelta. Fammi scegliere, e chiedimi ancora una conferma prima di cambiare qualsiasi cosa presso il provider.',
        'Se non puoi dimostrare che un bot è esattamente questo, fermati e segnalalo senza toccarne altri.',
      ].join(' '),
  },
  connectorMigration: {
    moveToSite: 'Sposta su un sito',
    noSites: 'Nessun sito disponibile',
    noSitesHint:
      'Un connettore ha bisogno di un tuo host di sito per funzionare 24 ore su 24. Crea un sito in Siti; il suo agente si installa automaticamente, poi potrai spostare lì questo connettore e la sua conversazione.',
    selectHost: "Scegli l'host del sito",
    trustWarning:
      "Dopo lo spostamento, questa conversazione può leggere e scrivere i file dell'host e i contenuti del sito. Assicurati di poterti fidare di tutti i gruppi e i contatti collegati.",
    deliveryAndBillingHint:
      'La ricezione si interrompe per qualche secondo; la piattaforma conserva i messaggi e li consegna dopo. Lo spostamento non ha costi aggiuntivi, perché il sito è già fatturato ogni mese.',
    deliveryGap:
      'La ricezione si interrompe per qualche secondo; la piattaforma conserva i messaggi e li consegna dopo.',
    title: ({ name }) => `Sposta «${name}» su un sito`,
    summary: ({ count, size }) =>
      `Sposta ${count} ${plural({ count, singular: 'messaggio', plural: 'messaggi' })} (${size}). Un backup completo resta su questa macchina; si interrompe solo la ricezione.`,
    hostCapacity: ({ memory, used, capacity }) =>
      `${memory} GiB · ${used}/${capacity} conversazioni con connettore`,
    capacityWarning: ({ memory, capacity, used }) =>
      `Per questo host (${memory} GiB di RAM) si consigliano al massimo ${capacity} conversazioni con connettore; ora ne ospita ${used}. Aggiungerne altre può rallentare le risposte.`,
  },
};
