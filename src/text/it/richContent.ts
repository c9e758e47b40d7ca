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
    openAddress: 'Aprire questo indirizzo?',
    loadImage: ({ host }) => `Carica l’immagine da ${host}`,
    copyAsPrompt: 'Copia come prompt',
    copied: 'Copiato: incollalo nella conversazione',
    copyFailed: 'Copia non riuscita',
    noMachineCalls: 'Solo ciò che il tuo agente mostra in una conversazione può usare il tuo computer.',
    noOriginSession:
      'Qui questo file non ha una conversazione di origine, quindi i risultati si possono solo copiare.',
    leftPage: 'La pagina ha tentato di aprire un altro indirizzo, quindi è stata chiusa.',
    stoppedPage: 'La pagina sovraccaricava l’app, quindi è stata fermata.',
    pageTookKeyboard: 'La pagina continuava a impossessarsi della tastiera, quindi è stata fermata.',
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
  machineCall: {
    title: 'Eseguire questo sul tuo computer?',
    fromOutside: 'Lo chiede un link esterno all’app.',
    computer: 'Computer',
    action: 'Azione',
    againForTool:
      'Se scegli di non ricevere più la domanda, questa conversazione potrà usare lo strumento con qualsiasi valore fino alla chiusura dell’app.',
    againForCall:
      'Se scegli di non ricevere più la domanda, vale solo per questi valori esatti, fino alla chiusura dell’app.',
  },
  markdown: {
    codeCopied: 'Codice copiato negli appunti',
    copyFailed: 'Impossibile copiare il codice',
    mermaidRenderFailed: 'Impossibile disegnare il diagramma mermaid',
  },
  images: { expired: 'Immagine scaduta', zoomHint: 'Scorri per ingrandire · doppio clic per 3×' },
};
