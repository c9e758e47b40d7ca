/** Files, folders and the space they take. */
import type { files as english } from '../en/files';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

export const files: Translation<typeof english> = {
  files: {
    searchPlaceholder: 'Dateien suchen...',
    detachedHead: 'detached HEAD',
    summary: ({ staged, unstaged }) => `${staged} bereitgestellt • ${unstaged} nicht bereitgestellt`,
    notRepo: 'Kein Git-Repository',
    notUnderGit: 'Dieses Verzeichnis steht nicht unter Git-Versionskontrolle',
    searching: 'Dateien werden gesucht...',
    noFilesFound: 'Keine Dateien gefunden',
    noFilesInProject: 'Keine Dateien im Projekt',
    tryDifferentTerm: 'Versuche einen anderen Suchbegriff',
    searchResults: ({ count }) => `Suchergebnisse (${count})`,
    projectRoot: 'Projektverzeichnis',
    stagedChanges: ({ count }) => `Gestagte Änderungen (${count})`,
    unstagedChanges: ({ count }) => `Nicht gestagte Änderungen (${count})`,
    loadingFile: ({ fileName }) => `${fileName} wird geladen...`,
    binaryFile: 'Binärdatei',
    cannotDisplayBinary: 'Der Inhalt einer Binärdatei kann nicht angezeigt werden',
    previousFile: 'Zurück',
    nextFile: 'Weiter',
    pagerPosition: ({ index, count }) => `${index} von ${count}`,
    tapImageToZoom: 'Zum Vergrößern tippen',
    diff: 'Diff',
    file: 'Datei',
    fileEmpty: 'Die Datei ist leer',
    folderEmpty: 'Der Ordner ist leer',
    fileKeepsChanging:
      'In diese Datei wird ständig geschrieben, deshalb lässt sie sich nicht als Ganzes lesen. Versuche es gleich noch einmal.',
    noChanges: 'Keine Änderungen zum Anzeigen',
    fileTooLargeInline:
      'Diese Datei ist zu groß, um sie über die Chat-Verbindung zu öffnen. Aktualisiere die Desktop-App, um sie zu streamen.',
    fileStreamRequiresUpdate:
      'Dieser Rechner kann Dateien nicht mehr über die Chat-Verbindung senden. Aktualisiere die Desktop-App, um sie zu streamen.',
    fileStreamMediaUnsupported:
      'Video und Audio lassen sich nur in der mobilen App streamen. Öffne sie dort, oder lade sie auf einem Desktop-Gerät herunter.',
    openInDefaultApp: 'In Standard-App öffnen',
    openExternallyHint:
      'Norvo kann für diese Datei hier keine Vorschau zeigen. Öffne sie mit ihrer Standard-App oder zeige sie im Ordner an.',
    streamPreparing: 'Stream wird vorbereitet…',
    streamCached: 'Wiedergabe aus dem lokalen Cache',
    streamCacheLoaded: 'Aus dem lokalen Cache geladen',
    preview: 'Vorschau',
    source: 'Quelltext',
    markdownSourceFallback:
      'Dieses Dokument ist zu groß für die formatierte Vorschau. Du siehst den Quelltext.',
    emptyFile: 'Leere Datei',
    streamCachedUnverified: 'Lokaler Cache wird angezeigt (nicht mit dem Server abgeglichen)',
    streamDownloading: ({ percent }) => `Wird heruntergeladen: ${percent}%`,
    streamUnavailable:
      'Datei-Streaming ist gerade nicht verfügbar. Die Chat-Verbindung ist davon nicht betroffen; versuche es später erneut.',
    previewEndsAt: ({ place }) =>
      `Die Vorschau endet bei ${place}. Öffne die Datei selbst, um den Rest zu sehen.`,
    fileTooLargeToPreview: 'Diese Datei ist zu groß für eine Vorschau. Öffne sie über „Herunterladen“.',
    fileTooLargeToDownload: ({ limitMb }) =>
      `Diese Datei ist größer als ${limitMb} MB und kann hier nicht heruntergeladen werden. Öffne sie auf ihrem Computer.`,
    fileTooLargeForMobile: ({ limitMb }) =>
      `Diese Datei ist größer als ${limitMb} MB und kann auf Mobilgeräten weder angezeigt noch heruntergeladen werden. Öffne sie auf deinem Computer.`,
    saveToPhotos: 'In Fotos speichern',
    saveToFiles: 'Speichern / Teilen…',
    savedToPhotos: 'In Fotos gespeichert',
    shareFile: 'Teilen…',
    videoPlaybackFailed: 'Dieses Video konnte nicht abgespielt werden.',
    videoRetry: 'Wiederholen',
    videoPlaybackFailedHint: 'Lade es herunter, um es auf diesem Smartphone abzuspielen.',
  },
  storage: {
    desktopClaimDriving: ({ who, minutes }) => `Sitzung "${who}" steuert deinen Desktop · ${minutes} Min.`,
    desktopClaimDrivingApp: ({ who, app }) => `Sitzung "${who}" bedient ${app} im Hintergrund`,
    desktopClaimStop: 'Stoppen',
    desktopClaimStopped: ({ seconds }) =>
      `Gestoppt: Agenten dürfen den Desktop ${seconds} s lang nicht steuern`,
    diskPressureTitleNotice: 'Der Speicherplatz wird knapp',
    diskPressureTitleUrgent: 'Wenig Speicherplatz',
    diskPressureTitleCritical: 'Kaum noch Speicherplatz',
    diskPressureBody: ({ free, disk }) =>
      `Nur noch ${free} frei auf ${disk}. Räume jetzt auf, damit Agenten, Builds und Updates nicht fehlschlagen.`,
    diskPressureVolumes: 'Geprüfte Laufwerke',
    diskPressureAskAi: 'KI beim Aufräumen helfen lassen',
    diskPressureOpenStorage: 'Speichereinstellungen',
    diskPressureDismiss: 'Später',
    diskPressureRequestSent: 'Aufräumauftrag an Wobba gesendet',
    diskPressureRequestFailed: 'Aufräumauftrag konnte nicht gesendet werden',
    diskPressureRequestNotTaken:
      'Der Computer hat die Nachricht nicht angenommen. Versuche es gleich noch einmal.',
    diskPressureSimulated: 'Simuliert (Entwicklung)',
    diskSoftBlockTitle: 'Kaum noch Speicherplatz',
    diskSoftBlockBody: ({ free, disk }) =>
      `Nur noch ${free} frei auf ${disk}. Eine neue Aufgabe könnte beim Schreiben von Dateien fehlschlagen. Zuerst aufräumen?`,
    diskSoftBlockCleanFirst: 'Zuerst aufräumen',
    diskSoftBlockContinue: 'Trotzdem fortfahren',
    screenTitle: 'Speicher',
    readError: 'Der belegte Speicherplatz konnte nicht gelesen werden. Versuche es erneut.',
    cleanupTitle: 'Entbehrliche Daten aufräumen',
    cleanupPrompt: ({ size }) =>
      `Etwa ${size} an Protokollen von Hintergrundläufen und Plugins werden entfernt. Sitzungen, Gedächtnis, Datenbanken, Anmeldedaten, installierte Plugins und ihre Konfiguration, Arbeitsbereiche und eigene Dateien werden nie gelöscht.`,
    cleanupAction: 'Sicher aufräumen',
    cleanupComplete: 'Aufräumen abgeschlossen',
    cleanupResult: ({ deleted, observed, failures, free }) =>
      `${deleted} gelöscht; freier Speicherplatz tatsächlich um ${observed} gewachsen; ${failures} ${plural({ count: failures, singular: 'Element', plural: 'Elemente' })} fehlgeschlagen. Freier Speicherplatz: ${free}.`,
    cleanupError: 'Aufräumen fehlgeschlagen',
    runtimeBudget: 'Speicherbudget der Laufzeitumgebung',
    freeSpace: 'Freier Speicherplatz',
    managedData: 'Verwaltete entbehrliche Daten',
    plannedCleanup: 'Geplantes Aufräumen',
    totalBudget: 'Gesamtes Cache-Budget',
    lowDisk:
      'Wenig Speicherplatz. Norvo entfernt automatisch nur dafür vorgesehene, entbehrliche Protokolle.',
    categories: 'Kategorien',
    categoryRuns: 'Protokolle von Hintergrundläufen',
    categoryRunsDescription:
      'Werkzeugausgaben aktiver und kürzlich beendeter Hintergrundläufe. Aktive und ungelesene Ausgaben bleiben geschützt.',
    categoryPluginLogs: 'Diagnoseprotokolle von Plugins',
    categoryPluginLogsDescription:
      'Vom Host aufgezeichnete, entbehrliche Plugin-Ausgaben, bis zu sieben Tage aufbewahrt.',
    categoryOther: 'Andere verwaltete Protokolle',
    categoryOtherDescription: 'Entbehrliche Diagnosedaten, die Norvo verwaltet.',
    protectedCategory: ({ name }) => `${name} (geschützt)`,
    categorySize: ({ total, cleanable }) => `${total} (${cleanable} entfernbar)`,
    warningSummary: ({ count }) =>
      `${count} ${plural({ count, singular: 'Element konnte nicht sicher geprüft werden und bleibt', plural: 'Elemente konnten nicht sicher geprüft werden und bleiben' })} beim Aufräumen unberührt.`,
    protected: 'geschützt',
    cleanable: 'entfernbar',
    processing: 'Wird verarbeitet…',
    previewThenClean: 'Vorschau prüfen und sicher aufräumen',
    legacyTitle: 'Migrierte Altdaten',
    legacyDescription:
      'Alte Kopien, die nach einer abgeschlossenen Migration übrig sind. Ein Element wird erst gelöscht, wenn Norvo erneut geprüft hat, dass das aktuelle Sitzungsjournal seinen Verlauf bereits enthält.',
    legacyNone: 'Von einer Migration sind keine Daten übrig. Es gibt nichts freizugeben.',
    legacyTotal: 'Altdaten auf dem Datenträger',
    legacyReclaimable: 'Nachweislich überflüssig',
    legacyProtected: ({ count }) =>
      `${count} ${plural({ count, singular: 'Element', plural: 'Elemente' })} behalten: Der Verlauf wurde nirgendwo sonst gefunden.`,
    categoryLegacyTranscripts: 'Transkripte aus der Zeit vor dem Journal',
    categoryLegacyTranscriptsDescription:
      'JSONL-Transkripte einzelner Sitzungen aus der Zeit vor dem Sitzungsjournal. Sie werden nur für Sitzungen freigegeben, deren Journal mindestens ebenso viel Verlauf enthält.',
    categoryLegacyRuntimeStore: 'Alte Sitzungsdatenbank',
    categoryLegacyRuntimeStoreDescription:
      'Die alte Laufzeitdatenbank sessions.db. Sie wird nur freigegeben, wenn jede ihrer Zeilen in der Hauptdatenbank steht.',
    legacyAction: 'Geprüfte Daten freigeben',
    legacyConfirmTitle: 'Migrierte Altdaten löschen',
    legacyConfirmPrompt: ({ size }) =>
      `Etwa ${size} an alten Kopien werden gelöscht. Diese Daten lassen sich nicht wiederherstellen. Deshalb werden nur Elemente entfernt, deren Verlauf im aktuellen Speicher erneut bestätigt wurde; alles Unbewiesene bleibt.`,
    legacyComplete: 'Freigabe abgeschlossen',
    legacyResult: ({ deleted, observed, failures }) =>
      `${deleted} gelöscht; freier Speicherplatz tatsächlich um ${observed} gewachsen; ${failures} ${plural({ count: failures, singular: 'Element', plural: 'Elemente' })} behalten oder fehlgeschlagen.`,
    legacyError: 'Freigabe fehlgeschlagen',
    deviceSectionTitle: 'Dieses Gerät',
    machineSectionTitle: ({ name }) => `Computer: ${name}`,
    deviceScanning: 'Dieses Gerät wird geprüft…',
    deviceCacheTotal: 'Cache',
    deviceCacheHint:
      'Den Cache zu leeren schadet nichts; Bilder und Dateien werden bei Bedarf neu heruntergeladen.',
    deviceBucketSessionFiles: 'Sitzungsdateien',
    deviceBucketImages: 'Bilder',
    deviceBucketTemp: 'Temporäre Dateien',
    deviceBucketOther: 'Sonstiges (vom System verwaltet)',
    deviceClearAction: 'Cache leeren',
    deviceClearConfirmTitle: 'Cache leeren?',
    deviceClearConfirmPrompt: ({ size }) =>
      `Etwa ${size} an zwischengespeicherten Bildern, Sitzungsdateien und temporären Dateien werden von diesem Gerät entfernt. Sitzungen, Einstellungen und deine Anmeldung bleiben erhalten.`,
    deviceClearResult: ({ freed }) => `${freed} freigegeben.`,
    noComputer:
      'Noch kein Computer verbunden. Der Speicher eines Computers erscheint hier, sobald Norvo darauf läuft.',
    deviceClearConfirmAction: 'Leeren',
    deviceClearError: 'Cache konnte nicht geleert werden',
  },
  directoryPicker: {
    title: 'Arbeitsverzeichnis auswählen',
    loadFailed: 'Verzeichnis konnte nicht geladen werden',
    currentDirectory: 'Aktuelles Verzeichnis',
    newSubdirectory: 'Neues Unterverzeichnis',
    namePlaceholder: 'z. B. mein-projekt',
    browse: 'Verzeichnisse durchsuchen',
    parentDirectory: 'Übergeordnetes Verzeichnis',
    noSubdirectories: 'Keine Unterverzeichnisse in diesem Verzeichnis',
    useCurrent: 'Aktuelles Verzeichnis verwenden',
  },
};
