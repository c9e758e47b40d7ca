/** The frame around every screen: its start, banners, updates and commands. */
import { PRODUCT_NAME } from '@/config/branding';
import type { shell as english } from '../en/shell';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { Translation } from '../textTable';

export const shell: Translation<typeof english> = {
  startupDiagnostic: {
    startFailed: ({ error }) => `Die App ist nicht vollständig gestartet: ${error}`,
    daemonFailedTitle: 'Der lokale Hintergrunddienst konnte nicht gestartet werden',
    daemonKindBinaryNotFound:
      'Die Programmdatei des Dienstes wurde nicht gefunden. Meist hilft es, die App neu zu installieren.',
    daemonKindSpawnFailed:
      'Das Betriebssystem hat den Start des Hintergrundprozesses verweigert. Prüfe seine Berechtigungen und dein Virenschutzprogramm.',
    daemonKindSocketTimeout:
      'Der Dienst ist gestartet, aber sein IPC-Kanal hat nicht rechtzeitig geantwortet.',
    daemonKindTimeout: 'Die Verbindung zum lokalen Hintergrunddienst dauert länger als erwartet.',
    daemonLogPathLabel: ({ path }) => `Protokolldatei: ${path}`,
    daemonRetryButton: 'Lokalen Dienst neu starten',
    daemonRetryingButton: 'Wird neu gestartet…',
    proxyRefusedTitle: 'Verbindung über den System-Proxy fehlgeschlagen',
    proxyRefusedHint: ({ server }) =>
      `${server} ist über den lokalen Proxy nicht erreichbar. Vielleicht wurde deine Proxy- oder VPN-App beendet, während der System-Proxy noch eingeschaltet ist. Öffne sie wieder oder schalte den System-Proxy aus und versuche es dann erneut.`,
    serverUnreachableTitle: ({ server }) => `Keine Verbindung zu ${server}`,
    serverTimeoutHint: ({ server }) =>
      `Die Verbindung zu ${server} hat zu lange gedauert. Prüfe dein Netzwerk oder deinen Proxy, oder wechsle die Dienstregion.`,
    serverNetworkHint: ({ server }) =>
      `Es konnte keine Netzwerkverbindung zu ${server} hergestellt werden. Prüfe deine Internetverbindung oder deinen Proxy, oder wechsle die Dienstregion.`,
    checkNetworkHint: 'Prüfe deine Internetverbindung oder deinen Proxy.',
    targetServerLabel: ({ server }) => `Zielserver: ${server}`,
    retryAction: 'Wiederholen',
    switchToGlobal: `Zu Global wechseln (${GLOBAL_CLOUD_HOST})`,
    switchToCn: `Zu Festlandchina wechseln (${CN_CLOUD_HOST})`,
    rawErrorLabel: 'Technische Details',
  },
  foreignDaemon: {
    title: 'Der verwendete Hintergrunddienst gehört nicht zu dieser App',
    body: 'Ein anderer Hintergrundprozess von Norvo (außerhalb dieser App gestartet) bedient dieses Fenster. Integrierte Plugins und Fehlerbehebungen passen deshalb vielleicht nicht zu dieser Version.',
    pid: 'Prozess',
    exe: 'Pfad',
    version: 'Version',
    expectedExe: 'Erwarteter Pfad',
    restart: 'Als Hintergrunddienst dieser App neu starten',
    restarting: 'Wird neu gestartet…',
    restartFailed: 'Der Hintergrunddienst konnte nicht neu gestartet werden',
    reasonExe: 'Andere Programmdatei',
    reasonCommit: 'Anderer Build',
    reasonPlugins: 'Integrierte Plugins fehlen',
    restartNote:
      'Das beendet diesen Prozess. Wenn dein eigenes launchd/systemd oder ein Skript ihn gestartet hat, startet er vielleicht von dort aus wieder.',
  },
  updateBanner: {
    updateAvailable: 'Update verfügbar',
    pressToApply: 'Drücke, um das Update anzuwenden.',
    whatsNew: 'Neuigkeiten',
    seeLatest: 'Die neuesten Updates und Verbesserungen ansehen',
    nativeUpdateAvailable: 'App-Update verfügbar',
    tapToUpdateAppStore: 'Weiter zum App Store, um es zu installieren.',
    tapToUpdatePlayStore: 'Weiter zum Play Store, um es zu installieren.',
    desktopUpdateAvailable: 'Desktop-Update verfügbar',
    desktopUpdateSubtitle: ({ version }) =>
      version
        ? `Version ${version} ist bereit zur Installation`
        : 'Eine neue Desktop-Version ist bereit zur Installation',
    downloadingGeneric: 'Update wird heruntergeladen…',
    downloading: ({ progress }) => `Wird heruntergeladen... ${progress}%`,
    readyToRestart: 'Heruntergeladen. Zum Installieren neu starten.',
    confirmUpdate: 'Installieren',
    restartNow: 'Jetzt neu starten',
    forceNativeTitle: 'Update erforderlich',
    forceNativeBody: ({ version }) =>
      `Diese Version wird nicht mehr unterstützt. Bitte ${version ? `installiere Version ${version} oder höher` : 'aktualisiere'}, um fortzufahren.`,
    forceNativeAction: 'Jetzt aktualisieren',
    forceOtaTitle: 'Wichtiges Update bereit',
    forceOtaBody:
      'Ein wichtiges Update wurde heruntergeladen. Starte neu, um es anzuwenden und fortzufahren.',
    forceOtaAction: 'Jetzt neu starten',
    forceOtaDownloading: 'Ein wichtiges Update wird heruntergeladen…',
    forceRetry: 'Wiederholen',
    desktopInstallBlockedTitle: `Verschiebe ${PRODUCT_NAME} in den Ordner „Programme“, um Updates zu erhalten`,
    desktopInstallBlockedBody: `${PRODUCT_NAME} läuft an einem Ort, an dem es sich nicht selbst aktualisieren kann. Beende ${PRODUCT_NAME}, ziehe es in den Ordner „Programme“ und öffne es von dort.`,
    desktopInstallDetails: 'Details',
    desktopInstallReasonMountedVolume: 'Läuft vom eingebundenen Disk-Image (DMG)',
    desktopInstallReasonAppTranslocation:
      'Läuft an einem vorübergehenden Ort, den macOS (App Translocation) zugewiesen hat',
    desktopInstallReasonReadOnlyVolume: 'Läuft von einem schreibgeschützten Volume',
    desktopInstallReasonExternalVolume: 'Läuft von einem externen Laufwerk',
    desktopInstallReasonNotWritable: `In den Ordner, der ${PRODUCT_NAME} enthält, kann nicht geschrieben werden`,
    desktopRemoteUpgradeBlocked: `Von hier aus ist keine Aktualisierung möglich. Verschiebe ${PRODUCT_NAME} auf diesem Rechner in den Ordner „Programme“ und öffne es erneut.`,
    desktopUpdateNotApplied: 'Update nicht angewendet',
    desktopUpdateNotAppliedBody: ({ expected, actual }) =>
      `Das Update auf ${expected} wurde versucht, aber ${PRODUCT_NAME} ist mit ${actual} neu gestartet.`,
    desktopUpdateNotAppliedReason: ({ reason }) => `Grund: ${reason}`,
    desktopUpdateRetry: 'Wiederholen',
  },
  changelog: {
    version: ({ version }) => `Version ${version}`,
    noEntriesAvailable: 'Noch keine Versionshinweise',
  },
  commandPalette: {
    placeholder: 'Befehl eingeben oder suchen...',
    newSession: 'Neue Sitzung',
    newSessionHint: 'Eine neue Chat-Sitzung starten',
    sessions: 'Sitzungen',
    allSessions: 'Alle Sitzungen anzeigen',
    allSessionsHint: 'Deinen Chatverlauf durchstöbern',
    settingsHint: 'Deine Einstellungen anpassen',
    navigation: 'Navigation',
    accountHint: 'Dein Konto verwalten',
    connectDevice: 'Gerät verbinden',
    connectDeviceHint: 'Ein neues Gerät über das Web verbinden',
    switchSession: 'Zur Sitzung wechseln',
    recentSessions: 'Letzte Sitzungen',
    signOutHint: 'Von deinem Konto abmelden',
    system: 'System',
    developerMenu: 'Entwicklermenü',
    developerHint: 'Entwicklerwerkzeuge öffnen',
    developer: 'Entwickler',
    sessionName: ({ id }) => `Sitzung ${id}`,
    general: 'Allgemein',
    results: 'Ergebnisse',
  },
  shortcuts: {
    screenTitle: 'Tastenkürzel',
    entrySubtitle: 'Tastenkürzel ansehen und anpassen',
    footer:
      'Einige Tastenkürzel lassen sich ein- und ausschalten. ⌘ wird unter Windows und Linux als Ctrl angezeigt.',
    unavailableTitle: 'Keine Tastenkürzel auf diesem Gerät',
    unavailableFooter: 'Tastenkürzel gibt es in der Web- und der Desktop-App.',
    categories: { composer: 'Eingabebereich', session: 'Sitzung', navigation: 'Navigation' },
    items: {
      enterToSend: {
        title: 'Nachricht senden',
        description: 'Mit Enter senden. Ausgeschaltet fügt Enter eine neue Zeile ein, und ⌘+Enter sendet.',
      },
      steerSend: {
        title: 'In den laufenden Durchlauf senden',
        description:
          'Sendet zuerst den Text im Eingabebereich. Ist er leer, folgen die wartenden Nachrichten der Reihe nach.',
      },
      cyclePermissionMode: {
        title: 'Berechtigungsmodus wechseln',
        description:
          'Zwischen Berechtigungsmodi (Standard, Planmodus, Änderungen annehmen, …) wechseln, ohne den Eingabebereich zu verlassen.',
      },
      abortTurn: { title: 'Agenten stoppen', description: 'Den laufenden Durchlauf abbrechen.' },
      commandPalette: { title: 'Befehlspalette', description: 'Die Befehlspalette öffnen.' },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }) => `Konto: ${name}` },
  review: {
    enjoyingApp: 'Gefällt dir die App?',
    feedbackPrompt: 'Wir freuen uns auf deine Meinung.',
    yesILoveIt: 'Ja, sehr',
    notReally: 'Eher nicht',
  },
  demo: {
    banner: 'Demomodus. Anmelden für alle Funktionen.',
    subtitle: 'Eine Demo deines KI-Agenten',
    emptyDescription: 'Sende eine Nachricht, um zu sehen, wie Norvo funktioniert.',
    inputPlaceholder: 'Frag mich etwas...',
    modeLabel: 'Demo',
  },
};
