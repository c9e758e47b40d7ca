/*
 * Spanish wording for interactive widgets, requests to run something on the user's computer,
 * Markdown code and diagrams, and images. Most entries are fixed strings; three insert a value
 * passed in an object. The rejected group is keyed by hyphenated codes, which are identifiers
 * rather than text and must stay untranslated. English is imported for its type alone, so this
 * import loads nothing at run time.
 */
import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: 'Widget interactivo',
    generating: 'Generando…',
    unfinished: 'Se detuvo antes de terminar',
    tapToRun: 'Toca para ejecutar',
    rerun: 'Volver a ejecutar',
    // message is appended as received, so it can be in another language than the prefix.
    scriptError: ({ message }) => `Error de script: ${message}`,
    confirmTitle: '¿Enviar esto al agente?',
    confirmSend: 'Enviar',
    confirmCancel: 'Cancelar',
    openAddress: '¿Abrir esta dirección?',
    // Names the host alone, which tells the user where the image would come from without showing a
    // full address.
    loadImage: ({ host }) => `Cargar la imagen de ${host}`,
    copyAsPrompt: 'Copiar como prompt',
    copied: 'Copiado: pégalo en la conversación',
    copyFailed: 'No se pudo copiar',
    noMachineCalls: 'Solo lo que tu agente muestra en una conversación puede usar tu ordenador.',
    noOriginSession:
      'Este archivo no tiene aquí una conversación de origen, así que los resultados solo se pueden copiar.',
    leftPage: 'La página intentó abrir otra dirección, así que se cerró.',
    stoppedPage: 'La página sobrecargaba la app, así que se detuvo.',
    pageTookKeyboard: 'La página se apoderaba del teclado una y otra vez, así que se detuvo.',
    rejected: {
      'no-gesture': 'Ignorado: la página intentó enviar sin que hicieras clic ni pulsaras una tecla.',
      'rate-limited': 'Ignorado: envíos demasiado rápidos (máximo uno por segundo).',
      'budget-exhausted': 'Este widget ha alcanzado su límite de envíos.',
      'invalid-payload': 'Ignorado: la página envió datos no válidos o demasiado grandes.',
    },
    submittedTitle: 'Enviado',
    submittedFromWidget: 'Desde un widget de una respuesta anterior',
    // Counterpart of submittedFromWidget for content that came from a file; path is printed whole,
    // so any shortening has to happen before the call.
    submittedFromFile: ({ path }) => `Desde ${path}`,
  },
  machineCall: {
    title: '¿Ejecutar esto en tu ordenador?',
    fromOutside: 'Lo pide un enlace de fuera de la app.',
    computer: 'Ordenador',
    action: 'Acción',
    againForTool:
      'Si eliges que no se vuelva a preguntar, esta conversación podrá usar la herramienta con cualquier valor hasta que se cierre la app.',
    againForCall:
      'Si eliges que no se vuelva a preguntar, valdrá solo para exactamente estos valores, hasta que se cierre la app.',
  },
  markdown: {
    codeCopied: 'Código copiado al portapapeles',
    copyFailed: 'No se pudo copiar el código',
    mermaidRenderFailed: 'No se pudo dibujar el diagrama de Mermaid',
  },
  images: { expired: 'La imagen ha caducado', zoomHint: 'Desplázate para ampliar · doble clic para 3×' },
};
