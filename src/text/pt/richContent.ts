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
    copyAsPrompt: 'Copiar como prompt',
    copied: 'Copiado — cole na conversa',
    copyFailed: 'Não foi possível copiar',
    noOriginSession:
      'Este arquivo não tem uma conversa de origem aqui, por isso os resultados só podem ser copiados.',
    leftPage: 'A página tentou abrir outro endereço, por isso foi fechada.',
    stoppedPage: 'A página estava sobrecarregando o aplicativo, por isso foi interrompida.',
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
  markdown: {
    codeCopied: 'Código copiado para a área de transferência',
    copyFailed: 'Não foi possível copiar o código',
    mermaidRenderFailed: 'Não foi possível desenhar o diagrama mermaid',
  },
  images: { expired: 'Imagem expirada', zoomHint: 'Role para ampliar · clique duas vezes para 3×' },
};
