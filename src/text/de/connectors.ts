/** Sources of incoming messages. */
import type { connectors as english } from '../en/connectors';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

/** How an agent has the user choose where a new connector is mounted. */
const CHOOSE_MOUNT = `Sobald er empfängt, braucht er eine Unterhaltung, der er zustellt, denn ohne eine weist er seine Nachrichten ab. Welche, entscheide aber ich. Wenn ich es in dieser Anfrage schon gesagt habe, mach es so. Sonst frag mich einmal mit einer Auswahlkarte (Tool \`decision\`, mode: choice), die in dieser Reihenfolge anbietet: 1) „Ein neues Wobba nur für diesen Connector (empfohlen)“ → \`norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>\`; 2) „Diese Unterhaltung“ → \`norvo-host-cli inbox bind <sourceId>\`; 3) „Eine andere Unterhaltung“ → frag mich, welche, dann \`norvo-host-cli inbox bind <sourceId> <sessionId>\`. Wähle nie für mich, und liste oder wähle andere Unterhaltungen nicht von dir aus.`;

const connectorCount = (count: string | number) =>
  `${count} ${plural({ count, singular: 'Connector', plural: 'Connectors' })}`;

export const connectors: Translation<typeof english> = {
  connectors: {
    title: 'Connectors',
    tabConnectors: 'Connectors',
    tabMounted: 'Eingebunden',
    recommended: 'Empfohlen',
    connectedHeader: ({ count }) => `Verbunden · ${count}`,
    allAvailable: 'Alle Connectors',
    searchPlaceholder: 'Connectors suchen',
    noMatch: 'Kein passender Connector',
    empty: 'Noch nichts zum Verbinden',
    categoryAll: 'Alle',
    catIphone: 'iPhone',
    catProductivity: 'Produktivität',
    catCommunication: 'Kommunikation',
    catData: 'Daten',
    catDev: 'Entwicklung',
    catLife: 'Alltag',
    catOther: 'Sonstiges',
    abilityUse: 'Nutzbar',
    abilityReceive: 'Empfängt Nachrichten',
    stateAttention: 'Bitte prüfen',
    statePaused: 'Angehalten',
    stateConnected: 'Verbunden',
    stateAvailable: 'Nicht verbunden',
    stateComingSoon: 'Demnächst',
    stateUnavailable: 'Auf diesem Gerät nicht verfügbar',
    allowed: 'Erlaubt',
    stateNotAllowed: 'Nicht erlaubt',
    stateDenied: 'Abgelehnt',
    openSettings: 'Einstellungen öffnen',
    unverified: 'Ungeprüft',
    connect: 'Verbinden',
    advanced: 'Erweiterte Einstellungen',
    directoryNote: 'Aus einem öffentlichen Verzeichnis. Norvo hat ihn noch nicht getestet.',
    directoryConnectPrompt: 'Mit einem Wobba verbinden',
    extensionsHint: 'Nachrichtenplattformen und MCP-Dienste findest du jetzt unter Connectors.',
    typeLabel: ({ platform }) => `Connector für ${platform}`,
    iphoneFooter:
      'Du kannst jede Berechtigung jederzeit in den Einstellungen deines Smartphones widerrufen. Ein Wobba liest nur, wenn du danach fragst, und fragt nach, bevor es schreibt.',
    usableTitle: 'Was ein Wobba kann:',
    usableFooter:
      'Abfragen laufen sofort. Alles, was Daten hinzufügt oder ändert, richtet sich nach dem Berechtigungsmodus der Unterhaltung.',
    iphoneNeedsPhone:
      'Öffne Norvo auf deinem iPhone, um das zu verwalten. Nur dort kann das System dich um Erlaubnis fragen.',
    calendarName: 'Kalender',
    calendarDesc: 'Termine ansehen und hinzufügen',
    remindersName: 'Erinnerungen',
    remindersDesc: 'Erinnerungen ansehen, hinzufügen und abhaken',
    contactsName: 'Kontakte',
    contactsDesc: 'Personen finden',
    locationName: 'Standort',
    locationDesc: 'Wissen, wo du bist, wenn du fragst',
    alarmsName: 'Wecker',
    alarmsDesc: 'Wecker und Timer stellen, ansehen und löschen',
    homeName: 'Home',
    homeDesc: 'Lampen und Steckdosen ansehen und schalten',
    healthName: 'Apple Health',
    healthDesc: 'Schritte und Schlaf aus Apple Health lesen, nie schreiben',
    toolCalendarRead: 'Termine ansehen',
    toolCalendarWrite: 'Termin hinzufügen',
    toolRemindersRead: 'Erinnerungen ansehen',
    toolRemindersCreate: 'Erinnerung hinzufügen',
    toolRemindersComplete: 'Erinnerung abhaken',
    toolContactsSearch: 'Kontakte durchsuchen',
    toolLocationCurrent: 'Deinen aktuellen Standort abrufen, nur solange die App geöffnet ist',
    toolAlarmsList: 'Von Norvo gestellte Wecker und Timer ansehen',
    toolAlarmsSet: 'Wecker oder Timer stellen',
    toolAlarmsCancel: 'Wecker oder Timer löschen',
    toolHomeList: 'Home-Geräte und ihren Zustand ansehen',
    toolHomeSet: 'Lampen und Steckdosen schalten und dimmen, nie Schlösser oder Türen',
    toolHealthSteps: 'Schritte lesen',
    toolHealthSleep: 'Schlaf lesen',
    healthAskedByAgent: 'Der Agent muss Daten aus Apple Health lesen, um deine Frage zu beantworten.',
    healthSheetBody:
      'Norvo liest deine Schritte und deinen Schlaf nur, um Fragen zu beantworten, die du dem Agenten stellst. Es schreibt nichts in Apple Health und gibt nichts für Werbung weiter.',
    healthSheetReads: 'Liest: Schritte, Schlaf',
    healthSheetDetail:
      'Die Daten gehen nur an den Agenten auf deinem eigenen Computer. Unsere Server erfassen sie nicht. Gelesen wird nur, wenn du danach fragst, nie im Hintergrund.',
    healthSheetStatus: 'Status',
    healthStateAsked: 'Der Zugriff wurde angefragt. Auf deinem iPhone kannst du ihn einzeln ändern.',
    healthManageHint:
      'Unter iOS-Einstellungen > Datenschutz & Sicherheit > Health > Norvo kannst du Schritte und Schlaf ein- und ausschalten.',
    healthStateUnavailable: 'Apple Health ist auf diesem Gerät nicht verfügbar.',
    healthStateNotAsked: 'Nicht freigegeben',
    healthNotNow: 'Nicht jetzt',
    healthAuthorize: 'Freigeben',
    healthManage: 'Verwalten',
  },
  inbox: {
    headerSourcesTitle: 'Eingebundene Connectors',
    headerMountAction: 'Connector einbinden…',
    headerSourcesEmpty: 'In dieser Unterhaltung ist kein Connector eingebunden',
    emptyTitle: 'Dein Posteingang ist leer',
    emptyDescription: 'Verbinde dich mit Freunden, um Unterhaltungen zu teilen.',
    updates: 'Neuigkeiten',
    roomsTab: 'Eingebundene Unterhaltungen',
    sourceSessionLink: 'In einer Unterhaltung eingebunden →',
    sourceUnbind: 'Aus dieser Unterhaltung lösen',
    sourceUnbindConfirmTitle: ({ name }) => `„${name}“ aus dieser Unterhaltung lösen?`,
    sourceUnbindConfirmBody:
      'Diese Unterhaltung empfängt dann keine Nachrichten mehr von diesem Connector. Er bleibt empfangsbereit, weist neue Nachrichten aber ab, bis er wieder in einer Unterhaltung eingebunden ist.',
    sourceUnbindAction: 'Lösen',
    mountPickerTitle: 'Connector in diese Unterhaltung einbinden',
    mountPickerEmpty:
      'Es gibt keinen Connector zum Einbinden. Füge zuerst einen auf der Seite „Connectors“ hinzu.',
    mountPickerUnmountedGroup: 'Bereit zum Einbinden',
    mountPickerMountedElsewhereGroup: 'Anderswo eingebunden: Auswählen verschiebt ihn hierher',
    mountPickerBoundHint: ({ session }) => `eingebunden in „${session}“`,
    mountConfirmTitle: ({ name }) => `„${name}“ in diese Unterhaltung einbinden?`,
    mountConfirmBody:
      'Die Nachrichten kommen dann in dieser Unterhaltung an und starten den Agenten von selbst.',
    mountConfirmMoveWarn: ({ name, session }) =>
      `„${name}“ ist zurzeit in „${session}“ eingebunden. Dort kommen dann keine neuen Nachrichten mehr an.`,
    mountConfirmPermissionWarn:
      '⚠️ Diese Unterhaltung läuft mit weitreichenden Berechtigungen. Nicht vertrauenswürdige Nachrichten von außen steuern dann einen Agenten, der Befehle ausführen kann. Schränke die Berechtigungen am besten vorher ein.',
    mountAction: 'Einbinden',
    mountFailed: 'Connector konnte nicht eingebunden werden',
    stillMounted: ({ name }) =>
      `Nachrichten von „${name}“ kommen weiter in dieser Unterhaltung an. Versuche es erneut.`,
    mountDone: ({ name }) =>
      `„${name}“ ist eingebunden. Die Nachrichten kommen jetzt in dieser Unterhaltung an.`,
    seeAll: 'Alle anzeigen',
    sourcesTitle: 'Nachrichtenquellen',
    manageSources: 'Nachrichtenquellen verwalten',
    sourcesSubtitleSimple:
      'Jedes Connector-Plugin steuert seine Verbindung selbst. Direktnachrichten und Erwähnungen des Bots kommen sofort in der Unterhaltung an, in der der Connector eingebunden ist. Jede Gruppe bekommt darunter einen eigenen, dauerhaften Thread.',
    availableSources: 'Nachrichtenquellen',
    customSources: 'Weitere verbundene Quellen',
    subscriptionsEmpty: 'Noch keine eigenen Abos',
    addSubscription: 'Eigenes Abo hinzufügen',
    mountedEmpty: 'Noch kein Connector eingebunden',
    mountedEmptyHint:
      'Ein Connector stellt nur der Unterhaltung zu, in der er eingebunden ist. Bis dahin weist er alles ab, was ankommt. Binde einen über den Knopf „Connectors“ einer Unterhaltung ein, oder lass das den Agenten bei der Einrichtung erledigen.',
    mountedSummary: ({ count, platforms }) => `${connectorCount(count)} · ${platforms}`,
    mountedSummaryCount: ({ count }) => connectorCount(count),
    mountedExpand: 'Anzeigen',
    mountedCollapse: 'Ausblenden',
    unmountAllConfirmTitle: ({ source }) => `„${source}“ aus dieser Unterhaltung lösen?`,
    unmountManyConfirmTitle: ({ count, conversation }) => `${count} Connectors aus „${conversation}“ lösen?`,
    unmountAllConfirmBody:
      'Die Unterhaltung und ihr Verlauf bleiben erhalten. Die Connectors bleiben empfangsbereit, weisen neue Nachrichten aber ab, bis sie wieder eingebunden sind.',
    unmountAllAction: 'Alle lösen',
    detailStatusTitle: 'Status',
    detailReception: 'Empfang',
    detailStopReceiving: 'Empfang beenden',
    detailMountTitle: 'Eingebundene Unterhaltung',
    detailMountFooter:
      'Nachrichten erreichen nur die Unterhaltung, in der dieser Connector eingebunden ist. Ohne Unterhaltung werden sie abgewiesen.',
    detailMountedOn: 'Unterhaltung',
    detailOpenConversation: 'Öffnen',
    detailUnmountedHint: 'Nicht eingebunden: Eingehendes wird abgewiesen',
    detailGroupTitle: 'Gruppennachrichten',
    detailGroupReceive: 'Empfängt',
    detailPermissionTitle: 'Berechtigungen',
    detailPermissionMode: 'Berechtigungsmodus',
    detailPermissionFooter:
      'Was der Agent mit diesen Nachrichten tun darf, bestimmt der Berechtigungsmodus der Unterhaltung. Du änderst ihn dort.',
    detailManageTitle: 'Verwalten',
    sourceActionResume: 'Empfang fortsetzen',
    sourceActionDiagnose: 'Agenten fragen',
    sourceActionMount: 'Einbinden…',
    sourceActionConnect: 'Verbinden',
    sourceActionOpen: 'Unterhaltung öffnen',
    groupAllTitle: 'Alle Nachrichten',
    groupAllOn: 'Ein',
    groupAllOff: 'Nur @ und Direktnachrichten',
    groupAllHint:
      'Bei „Alle Nachrichten“ liest ein kleines Modell jede Nachricht zuerst. Nur was dich braucht, weckt den Agenten. Nützliche Neuigkeiten bleiben als Kontext erhalten, Nebengespräche werden ignoriert.',
    groupAllPromptTitle: 'Auch Gruppennachrichten empfangen, die den Bot nicht mit @ erwähnen?',
    groupAllToday: ({ received, woken, noted }) =>
      `Heute: ${received} empfangen · ${woken} haben den Agenten geweckt · ${noted} behalten`,
    groupAllNoModel:
      'Das Entscheidungsmodell ist nicht verfügbar. In Gruppen antwortet der Agent deshalb nur, wenn er erwähnt wird. Lege es unter Einstellungen › Entscheidungsmodell fest.',
    migrateVaultStillLocked:
      'Der Vault ist noch gesperrt. Prüfe das Master-Passwort, das du im Terminal eingegeben hast, und versuche es erneut.',
    migrateNoCredential:
      'Der Vault enthält für diese Quelle keine Anmeldedaten eines Bots. Verbinde sie neu und verschiebe dann die Unterhaltung.',
    migrateWorkspaceMismatch:
      'Diese Unterhaltung arbeitet in einem eigenen Ordner, aber nur der Arbeitsbereich der Quelle zieht mit um: Projekt-Prompt und privates Gedächtnis würden zurückbleiben. Binde den Connector in einer Unterhaltung ein, die im Arbeitsbereich der Quelle arbeitet, oder verschiebe die Dateien vorher dorthin.',
    sourceStatusUnmountedShort: 'Nicht eingebunden',
    sourceStatusListening: 'Empfangsbereit',
    sourceStatusReconnecting: 'Verbindet sich neu',
    sourceStatusPaused: 'Angehalten',
    sourceStatusNotEnabled: 'Nicht eingeschaltet',
    sourceStatusConnecting: 'Verbindet sich',
    sourceStatusNotInstalled: 'Nicht installiert',
    sourceStatusNotConnected: 'Nicht angemeldet',
    sourceStatusChecking: 'Wird geprüft',
    sourceStatusAwaitingFirstMessage: 'Empfangsbereit, aber nicht eingebunden: Nachrichten werden abgewiesen',
    sourceNextPollHint: ({ minutes }) =>
      minutes === 0 ? 'Fragt jetzt nach Neuem' : `Fragt in etwa ${minutes} Min. nach Neuem`,
    sourceUnboundRejected: ({ count, time }) =>
      `${count} ${plural({ count, singular: 'Nachricht', plural: 'Nachrichten' })} nicht zugestellt, weil nicht eingebunden · zuletzt ${time}`,
    sourceActionResumeShort: 'Fortsetzen',
    tabAvailable: 'Verfügbar',
    tabConnected: 'Verbunden',
    searchConnectors: 'Connectors suchen',
    searchNoMatch: 'Kein passender Connector',
    connectedEmpty: 'Noch keine Connectors. Verbinde einen unter „Verfügbar“.',
    groupPlatforms: 'Plattformen',
    groupOtherSources: 'Andere Quellen',
    connectAction: 'Verbinden',
    addCustomOption: 'Eine andere Quelle',
    addCustomOptionHint: 'Nicht dabei? Ein Agent richtet sie mit dir ein',
    addSourceSimpleHint:
      'Sobald der Connector aktiv ist, fragt der Agent, wohin er soll: in ein neues Wobba, in diese oder in eine andere Unterhaltung. Später kannst du ihn über den Knopf „Connectors“ jeder Unterhaltung verschieben.',
    addSourcePickerTitle: 'Nachrichtenplattform auswählen',
    addSourcePickerHint:
      'Wähle eine Plattform. Der Agent zeigt dir dann die Bots, die ihr Kommandozeilenwerkzeug auf dem Computer bereits verwaltet, und du wählst, welcher verbunden wird.',
    addAccountOptionHint: ({ label }) => `${label} hinzufügen`,
    addConnectorAccountHint: ({ platform }) => `Dein Konto bei ${platform} verbinden`,
    addConnectorBotHint: ({ platform }) => `Bot für ${platform} auswählen oder erstellen`,
    disconnectConfirmTitle: 'Empfang beenden?',
    disconnectConfirmMessage: ({ name }) =>
      `Von „${name}“ kommen dann keine Nachrichten mehr an. Der Connector, seine Unterhaltung und der Verlauf bleiben, und du kannst den Empfang später fortsetzen.`,
    disconnect: 'Trennen',
    disconnectFailed: 'Der Empfang konnte nicht beendet werden. Aktualisiere und versuche es erneut.',
    resumeFailed: 'Der Empfang konnte nicht fortgesetzt werden. Aktualisiere und versuche es erneut.',
    unmountAllFailed: 'Connector konnte nicht gelöst werden',
    groupAllFailed: 'Der Empfang von Gruppennachrichten konnte nicht geändert werden',
    connectorRenameTitle: 'Connector umbenennen',
    connectorRenameMessage: ({ source, externalId }) =>
      `Wähle einen Anzeigenamen. Die Connector-ID (${source}) und die Bot-ID (${externalId}) bleiben.`,
    connectorRenamePlaceholder: 'Anzeigename des Connectors',
    connectorRenameEmpty: 'Der Anzeigename darf nicht leer sein.',
    connectorRenameFailed: 'Connector konnte nicht umbenannt werden',
    connectorRenameCloudBlockedTitle: 'Dieser Connector gehört zu einer anderen Maschine',
    connectorRenameCloudBlockedBody:
      'Er wurde auf einen Site-Host verschoben und empfängt dort. Benenne ihn auf dieser Maschine um.',
    connectorDeleteConfirmTitle: ({ name }) => `Connector-Profil „${name}“ endgültig löschen?`,
    connectorDeleteConfirmBody: ({ platform, source, externalId, listener, session, credential }) =>
      `Plattform: ${platform}
Connector-ID: ${source}
Bot-ID: ${externalId}
${listener}
${session}
${credential}

Beim Löschen endet der Empfang auf dieser Maschine; der Connector wird aus der Unterhaltung gelöst und verliert seinen Verweis auf die Anmeldedaten. Die Unterhaltung und ihr Verlauf bleiben. Auch der Wert im Vault bleibt, damit keine gemeinsam genutzten oder wiederherstellbaren Anmeldedaten verloren gehen. Der Bot beim Anbieter wird nicht gelöscht.`,
    connectorDeleteListenerState: ({ state }) => `Empfang auf dieser Maschine: ${state}`,
    connectorDeleteSessionBound: ({ session }) =>
      `Eingebundene Unterhaltung: ${session} (wird nicht gelöscht)`,
    connectorDeleteSessionUnbound: 'Eingebundene Unterhaltung: keine',
    connectorDeleteCredentialConfigured: 'Anmeldedaten: eingerichtet (der Wert bleibt im Vault)',
    connectorDeleteCredentialMissing: 'Anmeldedaten: nicht eingerichtet',
    connectorDeleteAction: 'Connector-Profil löschen',
    connectorDeleteFailed: 'Connector-Profil konnte nicht gelöscht werden',
    connectorDeleteCloudBlockedTitle: 'Dieser Connector gehört zu einer anderen Maschine',
    connectorDeleteCloudBlockedBody: ({ status }) =>
      `Er wurde auf einen Site-Host verschoben und empfängt dort (${status}). Lösche ihn dort, statt das hier aufbewahrte Profil zu entfernen.`,
    connectorDeleteDoneTitle: 'Connector-Profil gelöscht',
    connectorDeleteDoneBody: ({ platform, externalId }) =>
      `Das Profil auf dieser Maschine ist weg, aber den Bot bei ${platform} gibt es noch (externe ID: ${externalId}). Soll ein Agent genau diesen Bot prüfen und dir helfen, ihn anzuhalten oder zu löschen? Du siehst den Auftrag, bevor du ihn sendest.`,
    connectorDeleteBotCleanupAction: 'Agenten fragen',

    // What agents are asked to do, in the words of the user who sends it. They fill in what stands in angle brackets.
    addAccountAgentPrompt: ({ templateId, pluginId, skill }) =>
      [
        `Füge einen Bot-Connector der Vorlage „${templateId}“ hinzu (Besitzer der Vorlage: ${pluginId}).`,
        `Aktiviere zuerst den allgemeinen Skill norvo-inbox, dann den Plattform-Skill ${skill}.`,
        'Liste, nur lesend, jeden Benutzer oder jedes Profil und jeden Bot auf, die das lokal angemeldete Kommandozeilenwerkzeug der Plattform verwaltet, jeweils mit dem Namen und der festen externen ID des Bots, und lass mich einen auswählen. Nimm nie einfach den ersten oder den aktuellen Bot. Lass mich bestätigen, bevor du einen neuen Bot erstellst.',
        'Speichere die vollständigen Anmeldedaten des gewählten Bots nur über den privaten Importer des Plattform-Skills, unter einem Vault-Schlüssel dieser Instanz. Lies oder zerlege Anmeldedaten nie von Hand, und lass ihren Klartext nie in den Chat, in Befehlsargumente, Protokolle oder gewöhnliche Tool-Ausgaben gelangen.',
        `Erstelle dann die Instanz oder verwende sie wieder, mit \`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <lower-case-label-without-secrets> --external-id <stableBotId> --credential-key <vaultKeyFromTheImporter> --id <stableSourceId> --name <displayName>\`, und weise mit \`norvo-host-cli inbox status\` nach, dass genau diese Quellen-ID empfängt.`,
        CHOOSE_MOUNT,
        'Bestätige bound=true mit `norvo-host-cli inbox rooms <sourceId>`.',
        'Sag mir dann in einfachen Worten, wo er eingebunden ist: Meine eigenen Direktnachrichten kommen in dieser Unterhaltung an, während jede Gruppe und jede Direktnachricht von anderen darunter einen dauerhaften Thread bekommt. Um ihn später zu verschieben, binde ich ihn über den Knopf „Connectors“ der anderen Unterhaltung ein; hier wird er dann von selbst gelöst.',
      ].join(' '),

    addSourceAgentPrompt: [
      'Verbinde eine neue Nachrichtenquelle.',
      'Suche zuerst nach einer Connector-Vorlage, die je Konto eingerichtet wird. Gibt es eine, geh so vor: Der Plattform-Skill listet die Instanzen auf → ich wähle eine aus → ihre Anmeldedaten werden privat importiert → du erstellst die Connector-Instanz, und dort hörst du auf.',
      CHOOSE_MOUNT,
      'Erstelle nie eine statische Quelle, wo es eine Vorlage gibt. Zieh eine einfache eigene Quelle nur in Betracht, wenn keine Vorlage das Protokoll unterstützt.',
    ].join(' '),

    connectAgentPrompt: ({ name, id, sourceId, skill }) =>
      [
        `Untersuche die vorhandene Nachrichtenquelle „${name}“ (Plugin-ID: ${id}, genaue Quellen-ID: ${sourceId}).`,
        `Aktiviere zuerst den Skill ${skill}. Erstelle keinen Bot, halte keine Vorlagen-ID für eine Instanz-ID, und lass die installierten Dateien des Plugins in Ruhe.`,
        'Sieh dir genau diese Quelle und `norvo-host-cli inbox status` an. Wenn sie wiederhergestellt werden muss, führe `norvo-host-cli inbox resume` nur für genau diese Quellen-ID aus, und bestätige, dass sie am Ende empfängt.',
      ].join(' '),

    mountAskAgentPrompt: ({ name, nameInCommand, sourceId }) =>
      [
        `Der Connector „${name}“ ist noch in keiner Unterhaltung eingebunden, deshalb werden seine Nachrichten abgewiesen.`,
        'Aktiviere den Skill norvo-inbox und frag mich dann mit einer Auswahlkarte (Tool `decision`, mode: choice), wo er eingebunden werden soll. Sie bietet in dieser Reihenfolge an:',
        `1) „Ein neues Wobba nur für diesen Connector (empfohlen)“ → \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\`;`,
        `2) „Diese Unterhaltung“ → \`norvo-host-cli inbox bind ${sourceId}\`;`,
        `3) „Eine andere Unterhaltung“ → frag mich, welche, dann \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`.`,
        'Wähle nie für mich.',
        `Bestätige danach bound=true mit \`norvo-host-cli inbox rooms ${sourceId}\`, und sag mir in einem Satz, wo er eingebunden ist und wie seine Nachrichten ankommen.`,
      ].join(' '),

    connectorDeleteBotAgentPrompt: ({ platform, source, externalId, displayName }) =>
      [
        'Ich habe nur das lokale Profil eines Connectors gelöscht. Beurteile jetzt, ob sein Bot beim Anbieter stillgelegt oder endgültig gelöscht werden soll.',
        `Plattform: ${platform}; frühere Connector-ID: ${source}; feste externe ID des Bots: ${externalId}; Anzeigename: ${displayName}.`,
        `Aktiviere den Skill norvo-inbox und den Plattform-Skill ${platform}.`,
        'Liste die Bots der Plattform noch einmal auf, nur lesend, und gleiche sie mit genau dieser festen externen ID ab. Nimm nie den aktuellen, den voreingestellten oder den ersten Bot, und lies oder zeige nie Anmeldedaten.',
        'Erkläre, ob die Plattform den Bot anhalten, zurückziehen oder löschen kann und was das jeweils bedeutet. Lass mich wählen, und lass mich noch einmal bestätigen, bevor du beim Anbieter etwas änderst.',
        'Wenn du nicht nachweisen kannst, dass ein Bot genau dieser ist, hör auf und berichte es, ohne einen anderen anzurühren.',
      ].join(' '),
  },
  connectorMigration: {
    moveToSite: 'Zur Site verschieben',
    noSites: 'Keine Sites verfügbar',
    noSitesHint:
      'Ein Connector braucht einen eigenen Site-Host, um rund um die Uhr zu laufen. Erstelle unter „Sites“ eine Site; ihr Agent installiert sich von selbst. Danach kannst du diesen Connector und seine Konversation dorthin verschieben.',
    selectHost: 'Site-Host auswählen',
    trustWarning:
      'Nach dem Verschieben kann diese Konversation die Dateien und Site-Inhalte des Hosts lesen und ändern. Vergewissere dich, dass du allen verbundenen Gruppen und Kontakten vertraust.',
    deliveryAndBillingHint:
      'Der Empfang pausiert einige Sekunden; die Plattform bewahrt die Nachrichten auf und stellt sie später zu. Das Verschieben kostet nichts extra, da der Host bereits monatlich abgerechnet wird.',
    deliveryGap:
      'Der Empfang pausiert einige Sekunden; die Plattform bewahrt die Nachrichten auf und stellt sie später zu.',
    title: ({ name }) => `„${name}“ auf eine Site verschieben`,
    summary: ({ count, size }) =>
      `${count} ${plural({ count, singular: 'Nachricht', plural: 'Nachrichten' })} (${size}) verschieben. Eine vollständige Sicherung bleibt auf diesem Rechner; nur der Empfang endet.`,
    hostCapacity: ({ memory, used, capacity }) =>
      `${memory} GiB · ${used}/${capacity} Connector-Konversationen`,
    capacityWarning: ({ memory, capacity, used }) =>
      `Dieser Host (${memory} GiB RAM) wird für bis zu ${capacity} Connector-Konversationen empfohlen und hostet derzeit ${used}. Weitere können die Antworten verlangsamen.`,
  },
};
