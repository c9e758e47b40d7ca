/** Pictures and the interface that an agent generates. */
import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: 'Widget interativo',
    generating: 'Gerando…',
    unfinished: 'Interrompido antes de terminar',
    tapToRun: 'Toque para executar',
    rerun: 'Executar de novo',
    scriptError: ({ message }) => `Erro de script: ${message}`,
    confirmTitle: 'Enviar isto ao agente?',
    confirmSend: 'Enviar',
    confirmCancel: 'Cancelar',
    openAddress: 'Abrir este endereço?',
    loadImage: ({ host }) => `Carregar a imagem de ${host}`,
    copyAsPrompt: 'Copiar como prompt',
    copied: 'Copiado — cole na conversa',
    copyFailed: 'Não foi possível copiar',
    noMachineCalls: 'Só o que o seu agente mostra numa conversa pode usar o seu computador.',
    noOriginSession:
      'Este arquivo não tem uma conversa de origem aqui, por isso os resultados só podem ser copiados.',
    leftPage: 'A página tentou abrir outro endereço, por isso foi fechada.',
    stoppedPage: 'A página estava sobrecarregando o aplicativo, por isso foi interrompida.',
    pageTookKeyboard: 'A página tomava o teclado para si repetidamente, por isso foi interrompida.',
    rejected: {
      'no-gesture': 'Ignorado: a página tentou enviar sem um clique ou uma tecla.',
      'rate-limited': 'Ignorado: envios rápidos demais (no máximo um por segundo).',
      'budget-exhausted': 'Este widget atingiu o limite de envios.',
      'invalid-payload': 'Ignorado: a página enviou dados inválidos ou grandes demais.',
    },
    submittedTitle: 'Enviado',
    submittedFromWidget: 'De um widget de uma resposta anterior',
    submittedFromFile: ({ path }) => `De ${path}`,
  },
  machineCall: {
    title: 'Executar isto no seu computador?',
    fromOutside: 'Um link de fora do aplicativo pede isto.',
    computer: 'Computador',
    action: 'Ação',
    againForTool:
      'Se escolher não ser perguntado de novo, esta conversa poderá usar a ferramenta com quaisquer valores até o aplicativo ser fechado.',
    againForCall:
      'Se escolher não ser perguntado de novo, isso vale só para exatamente estes valores, até o aplicativo ser fechado.',
  },
  markdown: {
    codeCopied: 'Código copiado para a área de transferência',
    copyFailed: 'Não foi possível copiar o código',
    mermaidRenderFailed: 'Não foi possível desenhar o diagrama mermaid',
  },
  images: { expired: 'Imagem expirada', zoomHint: 'Role para ampliar · clique duas vezes para 3×' },
};
