/** The messages of a conversation. */
import type { chat as english } from '../en/chat';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

export const chat: Translation<typeof english> = {
  chatList: {
    loadOlder: 'Frühere laden',
    rowFailed: 'Diese Nachricht kann nicht angezeigt werden.',
    scrollToBottom: 'Nach unten scrollen',
    collapseGroup: 'Einklappen',
    answering: ({ name }) => `${name} antwortet`,
    answered: ({ name }) => `${name} hat geantwortet`,
    taskDone: 'Erledigt',
    taskOpen: 'Offen',
    syncingMessages: 'Neueste Nachrichten werden geladen…',
    moreFollow: 'Es folgen weitere Nachrichten',
    defaultForkTitle: 'Fork',
    forkTitleFromParent: ({ name }) => `${name} · Fork`,
    forkErrorTitle: 'Fork nicht möglich',
    forkErrorNoMachine: 'Diesem Thread fehlt die machineId, deshalb ist der Daemon nicht erreichbar.',
    forkFailedTitle: 'Fork fehlgeschlagen',
    forkFailedMessage: 'Es wurde kein Fork-Thread erstellt.',
    thinkingSegments: ({ count }) =>
      `${count} ${plural({ count, singular: 'Denksegment', plural: 'Denksegmente' })}`,
    filesCount: ({ count }) => `${count} ${plural({ count, singular: 'Datei', plural: 'Dateien' })}`,
    searchesCount: ({ count }) => `${count} ${plural({ count, singular: 'Suche', plural: 'Suchen' })}`,
    editsCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'Bearbeitung', plural: 'Bearbeitungen' })}`,
    commandsCount: ({ count }) => `${count} ${plural({ count, singular: 'Befehl', plural: 'Befehle' })}`,
    browserOpsCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'Browser-Aktion', plural: 'Browser-Aktionen' })}`,
    memoryCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'Speicheroperation', plural: 'Speicheroperationen' })}`,
    toolsCount: ({ count }) => `${count} ${plural({ count, singular: 'Werkzeug', plural: 'Werkzeuge' })}`,
    processedSummary: ({ parts }) => `Verarbeitet: ${parts}`,
    executedSteps: ({ count }) =>
      `${count} ${plural({ count, singular: 'Schritt', plural: 'Schritte' })} ausgeführt`,
    stepsRunning: 'In Arbeit…',
    stepsDone: ({ count }) =>
      `${count} ${plural({ count, singular: 'Schritt', plural: 'Schritte' })} abgeschlossen`,
    stepsEarlier: ({ count }) =>
      `${count} ${plural({ count, singular: 'früherer Schritt', plural: 'frühere Schritte' })}`,
    // What the step is about follows.
    stepVerbRead: 'Lesen:',
    stepVerbWrite: 'Schreiben:',
    stepVerbEdit: 'Bearbeiten:',
    stepVerbSearch: 'Suchen:',
    stepVerbOpen: 'Öffnen:',
    stepVerbView: 'Ansehen:',
    stepVerbOperate: 'Bedienen:',
    stepVerbRun: 'Ausführen:',
    stepVerbMemory: 'Erinnern:',
    stepVerbPlan: 'Planen:',
    stepVerbDelegate: 'Beauftragen:',
    stepRead: 'Datei gelesen',
    stepWrite: 'Datei geschrieben',
    stepEdit: 'Datei bearbeitet',
    stepSearch: 'Gesucht',
    stepFind: 'Nach Dateien gesucht',
    stepOpen: 'Seite geöffnet',
    stepView: 'Seite angesehen',
    stepOperate: 'Seite bedient',
    stepRun: 'Befehl ausgeführt',
    stepMemory: 'Im Gedächtnis nachgesehen',
    stepImage: 'Bild erzeugt',
    stepComputer: 'Computer bedient',
    stepSkill: 'Skill vorbereitet',
    stepPlan: 'Plan aktualisiert',
    stepDelegate: 'Aufgabe vergeben',
    stepOther: 'Schritt ausgeführt',
  },
  message: {
    switchedToMode: ({ mode }) => `Zum ${mode}-Modus gewechselt`,
    usageLimitUntil: ({ time }) => `Nutzungslimit erreicht bis ${time}`,
    unknownEvent: 'Unbekanntes Ereignis',
    // Stands after the "bis" above.
    unknownTime: 'auf Weiteres',
  },
  messages: {
    actions: 'Nachrichtenaktionen',
  },
  externalEvent: {
    received: ({ source }) => `Über Connector empfangen · ${source}`,
    showRaw: 'Originalnachricht',
    hideRaw: 'Original ausblenden',
    showInstructions: 'Verarbeitungsanweisungen anzeigen',
    hideInstructions: 'Verarbeitungsanweisungen ausblenden',
    noSubject: '(kein Betreff)',
    hasAttachment: 'Mit Anhängen',
    collapseBody: 'Einklappen',
    noPreview: 'Nur die Kopfdaten wurden empfangen.',
    readFull: 'Ganze Nachricht lesen',
    fullFailed:
      'Die ganze Nachricht konnte nicht geladen werden. Der Computer mit diesem Postfach ist vielleicht offline.',
    fullTruncated: 'Die Nachricht wurde für die Anzeige gekürzt.',
  },
};
