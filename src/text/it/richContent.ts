import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: 'Widget interattivo',
    generating: 'Generazione…',
    unfinished: 'Interrotto prima della fine',
    tapToRun: 'Tocca per avviare',
    rerun: 'Riavvia',
    scriptError: ({ message }) => `Errore di script: ${message}`,
    confirmTitle: 'Inviare questo all’agente?',
    confirmSend: 'Invia',
    confirmCancel: 'Annulla',
    copyAsPrompt: 'Copia come prompt',
    copied: 'Copiato: incollalo nella conversazione',
    copyFailed: 'Copia non riuscita',
    noOriginSession:
      'Qui questo file non ha una conversazione di origine, quindi i risultati si possono solo copiare.',
    leftPage: 'La pagina ha tentato di aprire un altro indirizzo, quindi è stata chiusa.',
    stoppedPage: 'La pagina sovraccaricava l’app, quindi è stata fermata.',
    rejected: {
      'no-gesture': 'Ignorato: la pagina ha tentato di inviare senza un clic o un tasto premuto.',
      'rate-limited': 'Ignorato: invii troppo frequenti (massimo uno al secondo).',
      'budget-exhausted': 'Questo widget ha raggiunto il limite di invii.',
      'invalid-payload': 'Ignorato: la pagina ha inviato dati non validi o troppo grandi.',
    },
    submittedTitle: 'Inviato',
    submittedFromWidget: 'Da un widget di una risposta precedente',
    submittedFromFile: ({ path }) => `Da ${path}`,
  },
  markdown: {
    codeCopied: 'Codice copiato negli appunti',
    copyFailed: 'Impossibile copiare il codice',
    mermaidRenderFailed: 'Impossibile disegnare il diagramma mermaid',
  },
  images: { expired: 'Immagine scaduta', zoomHint: 'Scorri per ingrandire · doppio clic per 3×' },
};
