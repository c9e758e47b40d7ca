/** Pictures and the interface that an agent generates. */
import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: 'Interaktives Widget',
    generating: 'Wird erzeugt…',
    unfinished: 'Vor der Fertigstellung abgebrochen',
    tapToRun: 'Zum Ausführen tippen',
    rerun: 'Erneut ausführen',
    scriptError: ({ message }) => `Skriptfehler: ${message}`,
    confirmTitle: 'Das an den Agenten senden?',
    confirmSend: 'Senden',
    confirmCancel: 'Abbrechen',
    openAddress: 'Diese Adresse öffnen?',
    loadImage: ({ host }) => `Bild von ${host} laden`,
    copyAsPrompt: 'Als Prompt kopieren',
    copied: 'Kopiert — füge es in die Unterhaltung ein',
    copyFailed: 'Kopieren fehlgeschlagen',
    noMachineCalls: 'Nur was dein Agent in einer Unterhaltung zeigt, kann deinen Computer nutzen.',
    noOriginSession:
      'Diese Datei hat hier keine Ausgangsunterhaltung, deshalb können Ergebnisse nur kopiert werden.',
    leftPage: 'Die Seite wollte eine andere Adresse öffnen und wurde deshalb geschlossen.',
    stoppedPage: 'Die Seite hat die App überlastet und wurde deshalb angehalten.',
    pageTookKeyboard: 'Die Seite hat immer wieder die Tastatur an sich gezogen und wurde deshalb angehalten.',
    rejected: {
      'no-gesture': 'Ignoriert: Die Seite wollte ohne Klick oder Tastendruck senden.',
      'rate-limited': 'Ignoriert: Zu schnell gesendet (höchstens einmal pro Sekunde).',
      'budget-exhausted': 'Dieses Widget hat sein Sendelimit erreicht.',
      'invalid-payload': 'Ignoriert: Die Seite hat ungültige oder zu große Daten gesendet.',
    },
    submittedTitle: 'Gesendet',
    submittedFromWidget: 'Aus einem Widget einer früheren Antwort',
    submittedFromFile: ({ path }) => `Aus ${path}`,
  },
  machineCall: {
    title: 'Auf deinem Computer ausführen?',
    fromOutside: 'Ein Link von außerhalb der App verlangt es.',
    computer: 'Computer',
    action: 'Aktion',
    againForTool:
      'Wenn du nicht mehr gefragt werden möchtest, kann diese Unterhaltung das Werkzeug mit beliebigen Werten verwenden, bis die App beendet wird.',
    againForCall:
      'Wenn du nicht mehr gefragt werden möchtest, gilt das nur für genau diese Werte und bis die App beendet wird.',
  },
  markdown: {
    codeCopied: 'Code in die Zwischenablage kopiert',
    copyFailed: 'Code konnte nicht kopiert werden',
    mermaidRenderFailed: 'Das Mermaid-Diagramm konnte nicht gezeichnet werden',
  },
  images: { expired: 'Bild abgelaufen', zoomHint: 'Zum Zoomen scrollen · Doppelklick für 3×' },
};
