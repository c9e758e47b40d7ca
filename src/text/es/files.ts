/*
 * Spanish wording for file browsing and previews, storage cleanup and the folder picker, held as
 * one constant object with three sections. Fixed messages are plain strings, while messages with
 * live values are arrow functions that take a single object and return the finished text. Sizes,
 * names and percentages are inserted as they arrive, with no rounding or number formatting here.
 * Where a count decides both noun and verb, the choice goes through plural. English is imported as
 * a value, not only as a type, because four storage entries are copied from it at load time.
 */
import { files as english } from '../en/files';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

/**
 * The arrow functions below declare no parameter types and get them from this annotation, so
 * dropping it would leave their destructured fields untyped. The desktopClaim entries read
 * english.storage once, when this module is evaluated, so they carry the English entries unchanged
 * and follow any edit made there.
 */
export const files: Translation<typeof english> = {
  files: {
    searchPlaceholder: 'Buscar archivos…',
    detachedHead: 'HEAD separado',
    // Both counts are printed even at zero: staged 2 and unstaged 0 give "2 preparados • 0 sin
    // preparar".
    summary: ({ staged, unstaged }) => `${staged} preparados • ${unstaged} sin preparar`,
    notRepo: 'No es un repositorio de Git',
    notUnderGit: 'Esta carpeta no está bajo control de versiones de Git',
    searching: 'Buscando archivos…',
    noFilesFound: 'No se encontraron archivos',
    noFilesInProject: 'No hay archivos en el proyecto',
    tryDifferentTerm: 'Prueba con otra búsqueda',
    // The count sits in brackets after a fixed heading, so no singular form is needed: 1 gives
    // "Resultados de búsqueda (1)".
    searchResults: ({ count }) => `Resultados de búsqueda (${count})`,
    projectRoot: 'Raíz del proyecto',
    // Uses the same word for staged as summary does; changing it in one place only would show two
    // terms for one state.
    stagedChanges: ({ count }) => `Cambios preparados (${count})`,
    unstagedChanges: ({ count }) => `Cambios sin preparar (${count})`,
    loadingFile: ({ fileName }) => `Cargando ${fileName}...`,
    binaryFile: 'Archivo binario',
    cannotDisplayBinary: 'No se puede mostrar el contenido de un archivo binario',
    previousFile: 'Anterior',
    nextFile: 'Siguiente',
    // index is printed as received. A zero-based index would read "0 de 5" on the first file, so
    // the caller has to pass a position counted from 1.
    pagerPosition: ({ index, count }) => `${index} de ${count}`,
    tapImageToZoom: 'Toca para ampliar',
    diff: 'Diff',
    file: 'Archivo',
    fileEmpty: 'El archivo está vacío',
    folderEmpty: 'La carpeta está vacía',
    fileKeepsChanging:
      'Este archivo se está escribiendo continuamente y no se puede leer entero. Inténtalo de nuevo en un momento.',
    noChanges: 'No hay cambios que mostrar',
    fileTooLargeInline:
      'Este archivo es demasiado grande para abrirlo por la conexión del chat. Actualiza la app de escritorio para transmitirlo.',
    fileStreamRequiresUpdate:
      'Este equipo ya no puede enviar archivos por la conexión del chat. Actualiza la app de escritorio para transmitirlos.',
    fileStreamMediaUnsupported:
      'El vídeo y el audio solo se pueden reproducir en la app móvil. Ábrelos allí o descárgalos en un ordenador.',
    openInDefaultApp: 'Abrir con la app predeterminada',
    openExternallyHint:
      'Norvo no puede previsualizar este archivo aquí. Ábrelo con su app predeterminada o muéstralo en la carpeta.',
    streamPreparing: 'Preparando la transmisión…',
    streamCached: 'Reproduciendo desde la copia local',
    streamCacheLoaded: 'Cargado desde la copia local',
    preview: 'Vista previa',
    source: 'Código',
    markdownSourceFallback:
      'Este documento es demasiado grande para verlo con formato. Se muestra el código.',
    emptyFile: 'Archivo vacío',
    streamCachedUnverified: 'Se muestra la copia local (sin verificar con el servidor)',
    // The percent sign is added here, so percent is a bare number on the 0 to 100 scale. A
    // fraction such as 0.42 would read "Descargando 0.42%", since nothing multiplies or rounds it.
    streamDownloading: ({ percent }) => `Descargando ${percent}%`,
    streamUnavailable:
      'Ahora no se pueden transmitir archivos. La conexión del chat no se ve afectada; inténtalo más tarde.',
    // place follows directly after "termina en", so it has to be a phrase that reads on from
    // there, already in Spanish and without a closing full stop.
    previewEndsAt: ({ place }) => `La vista previa termina en ${place}. Abre el archivo para ver el resto.`,
    fileTooLargeToPreview:
      'Este archivo es demasiado grande para previsualizarlo aquí. Usa «Descargar» para abrirlo.',
    // limitMb is the limit, not the size of the file, and the unit is written here: 50 gives
    // "supera 50 MB". Passing bytes would print the raw byte number followed by MB.
    fileTooLargeToDownload: ({ limitMb }) =>
      `Este archivo supera ${limitMb} MB y no se puede descargar aquí. Ábrelo en su ordenador.`,
    // Rules out both preview and download on the phone, where fileTooLargeToDownload speaks of
    // download alone. Each call gets its own limit, so the two may quote different numbers.
    fileTooLargeForMobile: ({ limitMb }) =>
      `Este archivo supera ${limitMb} MB y no se puede previsualizar ni descargar en el móvil. Ábrelo en tu ordenador.`,
    saveToPhotos: 'Guardar en Fotos',
    saveToFiles: 'Guardar / Compartir…',
    savedToPhotos: 'Guardado en Fotos',
    shareFile: 'Compartir…',
    videoPlaybackFailed: 'No se pudo reproducir este vídeo.',
    videoRetry: 'Reintentar',
    videoPlaybackFailedHint: 'Descárgalo para reproducirlo desde este teléfono.',
  },
  storage: {
    desktopClaimDriving: english.storage.desktopClaimDriving,
    desktopClaimDrivingApp: english.storage.desktopClaimDrivingApp,
    desktopClaimStop: english.storage.desktopClaimStop,
    desktopClaimStopped: english.storage.desktopClaimStopped,
    diskPressureTitleNotice: 'Empieza a faltar espacio en disco',
    diskPressureTitleUrgent: 'Queda poco espacio en disco',
    diskPressureTitleCritical: 'Casi no queda espacio en disco',
    // free needs its unit and disk a name that fits after "en": "12 GB" and "Datos" give "Solo
    // quedan 12 GB en Datos". A bare number would appear without a unit.
    diskPressureBody: ({ free, disk }) =>
      `Solo quedan ${free} en ${disk}. Limpia ahora para que los agentes, las compilaciones y las actualizaciones no fallen.`,
    diskPressureVolumes: 'Volúmenes revisados',
    diskPressureAskAi: 'Que la IA me ayude a limpiar',
    diskPressureOpenStorage: 'Ajustes de almacenamiento',
    diskPressureDismiss: 'Más tarde',
    diskPressureRequestSent: 'Solicitud de limpieza enviada a Wobba',
    diskPressureRequestFailed: 'No se pudo enviar la solicitud de limpieza',
    diskPressureRequestNotTaken: 'El equipo no aceptó el mensaje. Inténtalo de nuevo en un momento.',
    diskPressureSimulated: 'Simulado (desarrollo)',
    diskSoftBlockTitle: 'Casi no queda espacio en disco',
    // Opens like diskPressureBody but ends in a question, which the labels diskSoftBlockCleanFirst
    // and diskSoftBlockContinue answer. Turned into a statement, it would leave those two with
    // nothing to reply to.
    diskSoftBlockBody: ({ free, disk }) =>
      `Solo quedan ${free} en ${disk}. Una tarea nueva podría fallar al escribir archivos. ¿Limpiar primero?`,
    diskSoftBlockCleanFirst: 'Limpiar primero',
    diskSoftBlockContinue: 'Continuar igualmente',
    screenTitle: 'Almacenamiento',
    readError: 'No se pudo leer cuánto espacio se usa. Inténtalo de nuevo.',
    cleanupTitle: 'Limpiar datos regenerables',
    // "Unos" marks size as an estimate given before deletion; cleanupResult reports the figures
    // afterwards. The list of things never deleted is fixed text, so widening what the cleanup
    // covers would make this promise untrue.
    cleanupPrompt: ({ size }) =>
      `Se eliminarán unos ${size} de registros de ejecuciones en segundo plano y de diagnóstico de plugins. Nunca se borran sesiones, memoria, bases de datos, credenciales, plugins y configuración instalados, espacios de trabajo ni archivos del usuario.`,
    cleanupAction: 'Limpiar de forma segura',
    cleanupComplete: 'Limpieza completada',
    // failures is used twice, as the number and to pick noun and verb together: 1 reads "1
    // elemento falló", 3 reads "3 elementos fallaron", and 0 takes the plural. The observed gain
    // stays apart from the deleted amount, so a gap between the two remains visible.
    cleanupResult: ({ deleted, observed, failures, free }) =>
      `Eliminado ${deleted}; aumento de espacio libre observado ${observed}; ${failures} ${plural({ count: failures, singular: 'elemento falló', plural: 'elementos fallaron' })}. Espacio libre: ${free}.`,
    cleanupError: 'No se pudo limpiar',
    runtimeBudget: 'Espacio asignado al runtime',
    freeSpace: 'Espacio libre',
    managedData: 'Datos regenerables gestionados',
    plannedCleanup: 'Limpieza prevista',
    totalBudget: 'Espacio total para caché',
    lowDisk:
      'El espacio en disco es bajo. Norvo solo elimina automáticamente los registros gestionados regenerables que cumplen los requisitos.',
    categories: 'Categorías',
    categoryRuns: 'Registros de ejecuciones en segundo plano',
    categoryRunsDescription:
      'Salida de herramientas de las ejecuciones en segundo plano activas o terminadas hace poco. La salida activa o sin leer queda protegida.',
    categoryPluginLogs: 'Registros de diagnóstico de plugins',
    categoryPluginLogsDescription:
      'Salida de plugins capturada por el host, regenerable y conservada hasta siete días.',
    categoryOther: 'Otros registros gestionados',
    categoryOtherDescription: 'Datos de diagnóstico regenerables gestionados por Norvo.',
    protectedCategory: ({ name }) => `${name} (protegido)`,
    // The first figure is the whole category, the bracketed one the part that can be cleaned: "80
    // MB" and "30 MB" give "80 MB (30 MB limpiables)".
    categorySize: ({ total, cleanable }) => `${total} (${cleanable} limpiables)`,
    // The whole clause goes through plural because the noun and both verbs change with the count.
    // The closing "de la limpieza" fits either form and so stays outside the choice.
    warningSummary: ({ count }) =>
      `${count} ${plural({ count, singular: 'elemento de almacenamiento no se pudo inspeccionar de forma segura y se excluyó', plural: 'elementos de almacenamiento no se pudieron inspeccionar de forma segura y se excluyeron' })} de la limpieza.`,
    protected: 'protegido',
    cleanable: 'limpiable',
    processing: 'Procesando…',
    previewThenClean: 'Revisar y limpiar de forma segura',
    legacyTitle: 'Datos antiguos ya migrados',
    legacyDescription:
      'Copias antiguas que quedaron tras una migración completada. Cada elemento solo se elimina después de que Norvo vuelva a verificar que el registro de sesiones actual ya contiene su historial.',
    legacyNone: 'No quedan datos de ninguna migración. No hay nada que recuperar.',
    legacyTotal: 'Datos antiguos en el disco',
    legacyReclaimable: 'Duplicados verificados',
    // Only noun and participle vary. "Su historial" suits one owner or several, so the text after
    // the colon is shared: 2 begins "2 elementos conservados: su historial".
    legacyProtected: ({ count }) =>
      `${count} ${plural({ count, singular: 'elemento conservado', plural: 'elementos conservados' })}: su historial no se encontró en ningún otro lugar.`,
    categoryLegacyTranscripts: 'Transcripciones anteriores al registro',
    categoryLegacyTranscriptsDescription:
      'Transcripciones JSONL por sesión de antes del registro de sesiones. Solo se recuperan en sesiones cuyo registro contiene al menos el mismo historial.',
    categoryLegacyRuntimeStore: 'Base de datos de sesiones antigua',
    categoryLegacyRuntimeStoreDescription:
      'La antigua base de datos de runtime sessions.db. Solo se recupera cuando todas sus filas están presentes en la base de datos principal.',
    legacyAction: 'Recuperar espacio verificado',
    legacyConfirmTitle: 'Eliminar datos antiguos ya migrados',
    // Unlike cleanupPrompt, this warns that the data cannot be regenerated and says that
    // unverified items are kept. The amount finally deleted can therefore be lower than the size
    // quoted here.
    legacyConfirmPrompt: ({ size }) =>
      `Se eliminarán unos ${size} de copias antiguas. Estos datos no se pueden regenerar, así que solo se eliminan los elementos cuyo historial se volvió a verificar en el almacén actual; lo no comprobado se conserva.`,
    legacyComplete: 'Espacio recuperado',
    // Here failures covers kept items as well as errors, hence "conservado" where cleanupResult
    // says "falló". The ending "o con error" does not change: 1 gives "1 elemento conservado o con
    // error".
    legacyResult: ({ deleted, observed, failures }) =>
      `Eliminado ${deleted}; aumento de espacio libre observado ${observed}; ${failures} ${plural({ count: failures, singular: 'elemento conservado', plural: 'elementos conservados' })} o con error.`,
    legacyError: 'No se pudo recuperar el espacio',
    deviceSectionTitle: 'Este dispositivo',
    machineSectionTitle: ({ name }) => `Equipo: ${name}`,
    deviceScanning: 'Analizando este dispositivo…',
    deviceCacheTotal: 'Caché',
    deviceCacheHint:
      'Vaciar la caché no afecta a nada; las imágenes y los archivos se vuelven a descargar cuando hacen falta.',
    deviceBucketSessionFiles: 'Archivos de conversaciones',
    deviceBucketImages: 'Imágenes',
    deviceBucketTemp: 'Archivos temporales',
    deviceBucketOther: 'Otros (los gestiona el sistema)',
    deviceClearAction: 'Vaciar caché',
    deviceClearConfirmTitle: '¿Vaciar la caché?',
    // What goes and what stays is fixed text and has to match what the clearing really does; only
    // the approximate size varies.
    deviceClearConfirmPrompt: ({ size }) =>
      `Se eliminarán de este dispositivo unos ${size} de imágenes en caché, archivos de sesión y archivos temporales. Las sesiones, los ajustes y tu inicio de sesión se conservan.`,
    // freed is the amount after clearing, with its unit, in contrast to the estimate in
    // deviceClearConfirmPrompt: "35 MB" gives "Liberado 35 MB."
    deviceClearResult: ({ freed }) => `Liberado ${freed}.`,
    noComputer:
      'Todavía no hay ningún equipo conectado. El almacenamiento de un equipo aparece aquí cuando Norvo se está ejecutando en él.',
    deviceClearConfirmAction: 'Vaciar',
    deviceClearError: 'No se pudo vaciar la caché',
  },
  directoryPicker: {
    title: 'Elegir carpeta de trabajo',
    loadFailed: 'No se pudo cargar la carpeta',
    currentDirectory: 'Carpeta actual',
    newSubdirectory: 'Nueva subcarpeta',
    namePlaceholder: 'p. ej. mi-proyecto',
    browse: 'Explorar carpetas',
    parentDirectory: 'Carpeta superior',
    noSubdirectories: 'Esta carpeta no tiene subcarpetas',
    useCurrent: 'Usar la carpeta actual',
  },
};
