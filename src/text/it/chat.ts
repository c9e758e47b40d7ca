import type { chat as english } from '../en/chat';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

export const chat: Translation<typeof english> = {
  chatList: {
    loadOlder: 'Carica precedenti',
    rowFailed: 'Impossibile mostrare questo messaggio.',
    scrollToBottom: 'Vai in fondo',
    collapseGroup: 'Comprimi',
    syncingMessages: 'Caricamento degli ultimi messaggi…',
    defaultForkTitle: 'Fork',
    forkTitleFromParent: ({ name }) => `${name} · fork`,
    forkErrorTitle: 'Impossibile creare il fork',
    forkErrorNoMachine: 'A questo thread manca il machineId: impossibile raggiungere il daemon.',
    forkFailedTitle: 'Fork non riuscito',
    forkFailedMessage: 'Non è stato creato alcun thread di fork.',
    thinkingSegments: ({ count }) =>
      `${count} ${plural({ count, singular: 'ragionamento', plural: 'ragionamenti' })}`,
    filesCount: ({ count }) => `${count} file`,
    searchesCount: ({ count }) => `${count} ${plural({ count, singular: 'ricerca', plural: 'ricerche' })}`,
    editsCount: ({ count }) => `${count} ${plural({ count, singular: 'modifica', plural: 'modifiche' })}`,
    commandsCount: ({ count }) => `${count} ${plural({ count, singular: 'comando', plural: 'comandi' })}`,
    browserOpsCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'azione nel browser', plural: 'azioni nel browser' })}`,
    memoryCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'operazione di memoria', plural: 'operazioni di memoria' })}`,
    toolsCount: ({ count }) => `${count} ${plural({ count, singular: 'strumento', plural: 'strumenti' })}`,
    processedSummary: ({ parts }) => `Elaborato ${parts}`,
    executedSteps: ({ count }) =>
      `${plural({ count, singular: 'Eseguito', plural: 'Eseguiti' })} ${count} ${plural({ count, singular: 'passo', plural: 'passi' })}`,
    stepsRunning: 'Al lavoro…',
    stepsDone: ({ count }) =>
      `${count} ${plural({ count, singular: 'passo completato', plural: 'passi completati' })}`,
    stepsEarlier: ({ count }) =>
      `${count} ${plural({ count, singular: 'passo precedente', plural: 'passi precedenti' })}`,
    stepVerbRead: 'Leggi',
    stepVerbWrite: 'Scrivi',
    stepVerbEdit: 'Modifica',
    stepVerbSearch: 'Cerca',
    stepVerbOpen: 'Apri',
    stepVerbView: 'Guarda',
    stepVerbOperate: 'Usa',
    stepVerbRun: 'Esegui',
    stepVerbMemory: 'Ricorda',
    stepVerbPlan: 'Pianifica',
    stepVerbDelegate: 'Delega',
    stepRead: 'File letto',
    stepWrite: 'File scritto',
    stepEdit: 'File modificato',
    stepSearch: 'Ricerca eseguita',
    stepFind: 'File cercati',
    stepOpen: 'Pagina aperta',
    stepView: 'Pagina visualizzata',
    stepOperate: 'Pagina usata',
    stepRun: 'Comando eseguito',
    stepMemory: 'Memoria consultata',
    stepImage: 'Immagine generata',
    stepComputer: 'Computer usato',
    stepSkill: 'Skill preparata',
    stepPlan: 'Piano aggiornato',
    stepDelegate: 'Attività delegata',
    stepOther: 'Passo eseguito',
  },
  message: {
    switchedToMode: ({ mode }) => `Passato alla modalità ${mode}`,
    usageLimitUntil: ({ time }) => `Limite di utilizzo raggiunto fino a ${time}`,
    unknownEvent: 'Evento sconosciuto',
    unknownTime: 'un orario sconosciuto',
  },
  messages: {
    actions: 'Azioni sul messaggio',
  },
  externalEvent: {
    received: ({ source }) => `Ricevuto tramite connettore · ${source}`,
    showRaw: 'Messaggio originale',
    hideRaw: 'Nascondi originale',
    showInstructions: 'Mostra istruzioni di elaborazione',
    hideInstructions: 'Nascondi istruzioni di elaborazione',
    noSubject: '(nessun oggetto)',
    hasAttachment: 'Con allegati',
    collapseBody: 'Comprimi',
    noPreview: "È arrivata solo l'intestazione.",
    readFull: 'Leggi il messaggio completo',
    fullFailed:
      'Impossibile caricare il messaggio completo. Il computer con questa casella potrebbe essere offline.',
    fullTruncated: 'Il messaggio è stato accorciato per la visualizzazione.',
  },
};
