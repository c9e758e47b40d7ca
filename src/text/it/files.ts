import { files as english } from '../en/files';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

export const files: Translation<typeof english> = {
  files: {
    searchPlaceholder: 'Cerca file...',
    detachedHead: 'HEAD scollegato',
    summary: ({ staged, unstaged }) => `${staged} in stage • ${unstaged} non in stage`,
    notRepo: 'Non è un repository git',
    notUnderGit: 'Questa directory non è sotto controllo di versione git',
    searching: 'Ricerca dei file...',
    noFilesFound: 'Nessun file trovato',
    noFilesInProject: 'Nessun file nel progetto',
    tryDifferentTerm: 'Prova un altro termine di ricerca',
    searchResults: ({ count }) => `Risultati ricerca (${count})`,
    projectRoot: 'Radice del progetto',
    stagedChanges: ({ count }) => `Modifiche in stage (${count})`,
    unstagedChanges: ({ count }) => `Modifiche non in stage (${count})`,
    loadingFile: ({ fileName }) => `Caricamento ${fileName}...`,
    binaryFile: 'File binario',
    cannotDisplayBinary: 'Impossibile mostrare il contenuto di un file binario',
    previousFile: 'Precedente',
    nextFile: 'Successivo',
    pagerPosition: ({ index, count }) => `${index} di ${count}`,
    tapImageToZoom: 'Tocca per ingrandire',
    diff: english.files.diff,
    file: english.files.file,
    fileEmpty: 'Il file è vuoto',
    folderEmpty: 'La cartella è vuota',
    fileKeepsChanging:
      'Questo file viene scritto di continuo e non si può leggere per intero. Riprova tra un momento.',
    noChanges: 'Nessuna modifica da mostrare',
    fileTooLargeInline:
      "Questo file è troppo grande per aprirlo tramite la connessione della chat. Aggiorna l'app desktop per riceverlo in streaming.",
    fileStreamRequiresUpdate:
      "Questa macchina non può più inviare file tramite la connessione della chat. Aggiorna l'app desktop per riceverli in streaming.",
    fileStreamMediaUnsupported:
      "Video e audio in streaming funzionano solo nell'app mobile. Aprili lì, oppure scaricali su un computer.",
    openInDefaultApp: "Apri con l'app predefinita",
    openExternallyHint:
      "Norvo non può mostrare l'anteprima di questo file qui. Aprilo con l'app predefinita o mostralo nella cartella.",
    streamPreparing: 'Preparazione dello streaming…',
    streamCached: 'Riproduzione dalla cache locale',
    streamCacheLoaded: 'Caricato dalla cache locale',
    preview: 'Anteprima',
    source: 'Sorgente',
    markdownSourceFallback:
      "Questo documento è troppo grande per l'anteprima formattata. Viene mostrato il sorgente.",
    emptyFile: 'File vuoto',
    streamCachedUnverified: 'Viene mostrata la cache locale (non verificata con il server)',
    streamDownloading: ({ percent }) => `Download ${percent}%`,
    streamUnavailable:
      'Lo streaming dei file non è disponibile in questo momento. La connessione della chat funziona normalmente; riprova più tardi.',
    previewEndsAt: ({ place }) => `L'anteprima termina a ${place}. Apri il file per vedere il resto.`,
    fileTooLargeToPreview: "Questo file è troppo grande per l'anteprima. Scaricalo per aprirlo.",
    fileTooLargeToDownload: ({ limitMb }) =>
      `Questo file supera ${limitMb} MB e non può essere scaricato qui. Aprilo sul suo computer.`,
    fileTooLargeForMobile: ({ limitMb }) =>
      `Questo file supera ${limitMb} MB e non può essere visualizzato o scaricato da mobile. Aprilo sul computer.`,
    saveToPhotos: 'Salva in Foto',
    saveToFiles: 'Salva / Condividi…',
    savedToPhotos: 'Salvato in Foto',
    shareFile: 'Condividi…',
    videoPlaybackFailed: 'Impossibile riprodurre questo video.',
    videoRetry: 'Riprova',
    videoPlaybackFailedHint: 'Scaricalo per riprodurlo da questo telefono.',
  },
  storage: {
    desktopClaimDriving: ({ who, minutes }) =>
      `La sessione "${who}" sta controllando il desktop · ${minutes} min`,
    desktopClaimDrivingApp: ({ who, app }) => `La sessione "${who}" sta usando ${app} in background`,
    desktopClaimStop: 'Ferma',
    desktopClaimStopped: ({ seconds }) =>
      `Fermato: per ${seconds}s gli agenti non possono controllare il desktop`,
    diskPressureTitleNotice: 'Lo spazio su disco sta diminuendo',
    diskPressureTitleUrgent: "C'è poco spazio su disco",
    diskPressureTitleCritical: 'Lo spazio su disco è quasi esaurito',
    diskPressureBody: ({ free, disk }) =>
      `Restano solo ${free} su ${disk}. Fai pulizia ora, così agenti, build e aggiornamenti non falliscono.`,
    diskPressureVolumes: 'Volumi controllati',
    diskPressureAskAi: "Fatti aiutare dall'IA a pulire",
    diskPressureOpenStorage: 'Impostazioni archiviazione',
    diskPressureDismiss: 'Più tardi',
    diskPressureRequestSent: 'Richiesta di pulizia inviata a Wobba',
    diskPressureRequestFailed: 'Impossibile inviare la richiesta di pulizia',
    diskPressureRequestNotTaken: 'Il computer non ha accettato il messaggio. Riprova tra poco.',
    diskPressureSimulated: 'Simulato (dev)',
    diskSoftBlockTitle: 'Lo spazio su disco è quasi esaurito',
    diskSoftBlockBody: ({ free, disk }) =>
      `Restano solo ${free} su ${disk}. Una nuova attività potrebbe non riuscire a scrivere i file. Vuoi prima fare pulizia?`,
    diskSoftBlockCleanFirst: 'Prima pulisci',
    diskSoftBlockContinue: 'Continua comunque',
    screenTitle: 'Archiviazione',
    readError: 'Impossibile leggere lo spazio occupato. Riprova.',
    cleanupTitle: 'Pulisci dati rigenerabili',
    cleanupPrompt: ({ size }) =>
      `Verranno rimossi circa ${size} di log diagnostici delle esecuzioni in background e dei plugin. Sessioni, memoria, database, credenziali, plugin installati e configurazione, workspace e file utente non vengono mai eliminati.`,
    cleanupAction: 'Pulisci in sicurezza',
    cleanupComplete: 'Pulizia completata',
    cleanupResult: ({ deleted, observed, failures, free }) =>
      `Eliminati ${deleted}; aumento dello spazio libero osservato ${observed}; ${failures} ${plural({ count: failures, singular: 'elemento non riuscito', plural: 'elementi non riusciti' })}. Spazio libero: ${free}.`,
    cleanupError: 'Pulizia non riuscita',
    runtimeBudget: 'Budget disco del runtime',
    freeSpace: 'Spazio libero',
    managedData: 'Dati rigenerabili gestiti',
    plannedCleanup: 'Pulizia prevista',
    totalBudget: 'Budget totale della cache',
    lowDisk:
      "C'è poco spazio su disco. Norvo rimuove automaticamente solo i log rigenerabili gestiti che possono essere eliminati.",
    categories: 'Categorie',
    categoryRuns: 'Log delle esecuzioni in background',
    categoryRunsDescription:
      "Output degli strumenti conservato per le esecuzioni in background attive e concluse da poco. L'output attivo e quello non letto restano protetti.",
    categoryPluginLogs: 'Log diagnostici dei plugin',
    categoryPluginLogsDescription:
      "Output rigenerabile dei plugin raccolto dall'host, conservato fino a sette giorni.",
    categoryOther: 'Altri log gestiti',
    categoryOtherDescription: 'Dati diagnostici rigenerabili gestiti da Norvo.',
    protectedCategory: ({ name }) => `${name} (protetto)`,
    categorySize: ({ total, cleanable }) => `${total} (${cleanable} eliminabili)`,
    warningSummary: ({ count }) =>
      `${count} ${plural({ count, singular: 'elemento non ispezionabile in sicurezza è stato escluso', plural: 'elementi non ispezionabili in sicurezza sono stati esclusi' })} dalla pulizia.`,
    protected: 'protetto',
    cleanable: 'eliminabile',
    processing: 'Elaborazione…',
    previewThenClean: "Controlla l'anteprima e pulisci in sicurezza",
    legacyTitle: 'Dati legacy migrati',
    legacyDescription:
      'Vecchie copie rimaste da una migrazione completata. Ogni elemento viene eliminato solo dopo che Norvo ha verificato di nuovo che il registro attuale delle sessioni ne contiene già la cronologia.',
    legacyNone: "Non è rimasto nulla da una migrazione. Non c'è niente da recuperare.",
    legacyTotal: 'Dati legacy su disco',
    legacyReclaimable: 'Ridondanza verificata',
    legacyProtected: ({ count }) =>
      `${count} ${plural({ count, singular: 'elemento conservato: la sua cronologia', plural: 'elementi conservati: la loro cronologia' })} non è stata trovata altrove.`,
    categoryLegacyTranscripts: 'Trascrizioni precedenti al registro',
    categoryLegacyTranscriptsDescription:
      'Trascrizioni JSONL delle singole sessioni, precedenti al registro delle sessioni. Vengono recuperate solo per le sessioni il cui registro contiene almeno altrettanta cronologia.',
    categoryLegacyRuntimeStore: 'Database legacy delle sessioni',
    categoryLegacyRuntimeStoreDescription:
      'Il vecchio archivio del runtime sessions.db. Viene recuperato solo se ogni sua riga è presente nel database principale.',
    legacyAction: 'Recupera i dati verificati',
    legacyConfirmTitle: 'Elimina dati legacy migrati',
    legacyConfirmPrompt: ({ size }) =>
      `Verranno eliminati circa ${size} di vecchie copie. Questi dati non sono rigenerabili, quindi vengono rimossi solo gli elementi la cui cronologia è stata verificata di nuovo nell'archivio attuale; tutto il resto viene conservato.`,
    legacyComplete: 'Recupero completato',
    legacyResult: ({ deleted, observed, failures }) =>
      `Eliminati ${deleted}; aumento dello spazio libero osservato ${observed}; ${failures} ${plural({ count: failures, singular: 'elemento conservato o non riuscito', plural: 'elementi conservati o non riusciti' })}.`,
    legacyError: 'Recupero non riuscito',
    deviceSectionTitle: 'Questo dispositivo',
    machineSectionTitle: ({ name }) => `Computer: ${name}`,
    deviceScanning: 'Scansione di questo dispositivo…',
    deviceCacheTotal: 'Cache',
    deviceCacheHint:
      'Svuotare la cache non ha conseguenze; immagini e file vengono scaricati di nuovo quando servono.',
    deviceBucketSessionFiles: 'File delle sessioni',
    deviceBucketImages: 'Immagini',
    deviceBucketTemp: 'File temporanei',
    deviceBucketOther: 'Altro (gestito dal sistema)',
    deviceClearAction: 'Svuota cache',
    deviceClearConfirmTitle: 'Svuotare la cache?',
    deviceClearConfirmPrompt: ({ size }) =>
      `Da questo dispositivo verranno rimossi circa ${size} di immagini in cache, file delle sessioni e file temporanei. Sessioni, impostazioni e accesso restano.`,
    deviceClearResult: ({ freed }) => `Liberati ${freed}.`,
    noComputer:
      'Ancora nessun computer connesso. Quando Norvo sarà in esecuzione su un computer, la sua archiviazione comparirà qui.',
    deviceClearConfirmAction: 'Svuota',
    deviceClearError: 'Impossibile svuotare la cache',
  },
  directoryPicker: {
    title: 'Seleziona directory di lavoro',
    loadFailed: 'Impossibile caricare la directory',
    currentDirectory: 'Directory attuale',
    newSubdirectory: 'Nuova sottocartella',
    namePlaceholder: 'es. mio-progetto',
    browse: 'Sfoglia cartelle',
    parentDirectory: 'Cartella superiore',
    noSubdirectories: 'Nessuna sottocartella in questa directory',
    useCurrent: 'Usa la directory attuale',
  },
};
