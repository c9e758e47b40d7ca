/*
 * Spanish wording for the app's frame, from startup and connection failures through updates to the
 * command palette, keyboard shortcuts and demo mode. Plain strings and templates built from
 * imported constants are fixed when the module loads, while arrow functions build their text at
 * each call from the values given. Two update entries also choose between wordings, depending on
 * whether a version is known. Which message applies to a situation is otherwise left to the
 * caller.
 */
import { PRODUCT_NAME } from '@/config/branding';
import type { shell as english } from '../en/shell';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { Translation } from '../textTable';

/**
 * The product name and the cloud hosts are read while this object is being built, so entries such
 * as switchToGlobal and sidebar.sessionsTitle hold finished strings. desktopUpdateNotAppliedBody,
 * being a function, reads the name on each call.
 */
export const shell: Translation<typeof english> = {
  startupDiagnostic: {
    // error has to be text or turn into readable text; a plain object would show as "[object
    // Object]".
    startFailed: ({ error }) => `La app no se inició del todo: ${error}`,
    daemonFailedTitle: 'No se pudo iniciar el servicio local en segundo plano',
    daemonKindBinaryNotFound:
      'No se encontró el programa del servicio. Normalmente se arregla reinstalando la app.',
    daemonKindSpawnFailed:
      'El sistema operativo no permitió iniciar el proceso en segundo plano. Revisa sus permisos y tu antivirus.',
    daemonKindSocketTimeout: 'El servicio se inició, pero su canal IPC no respondió a tiempo.',
    daemonKindTimeout: 'Conectar con el servicio local en segundo plano está tardando más de lo normal.',
    daemonLogPathLabel: ({ path }) => `Archivo de registro: ${path}`,
    daemonRetryButton: 'Reiniciar el servicio local',
    daemonRetryingButton: 'Reiniciando…',
    proxyRefusedTitle: 'Falló la conexión a través del proxy del sistema',
    // Fits the case where the system proxy is still set but the program behind it is closed, hence
    // the advice to reopen it or turn the setting off. server is the destination the app wanted to
    // reach, not the proxy's own address.
    proxyRefusedHint: ({ server }) =>
      `No se pudo conectar a ${server} a través del proxy local. Es posible que tu aplicación de proxy o VPN esté cerrada mientras el proxy del sistema sigue activo. Vuelve a abrir el proxy o desactiva el proxy del sistema e inténtalo de nuevo.`,
    // Title for the unreachable case, with serverTimeoutHint or serverNetworkHint giving the
    // reason. Title and hint each take their own server, so both calls need the same value or they
    // name different hosts.
    serverUnreachableTitle: ({ server }) => `No se puede conectar con ${server}`,
    // For an attempt that ran out of time, as opposed to serverNetworkHint, where no connection
    // could be made. The advice to change region corresponds to the switchToGlobal and switchToCn
    // labels.
    serverTimeoutHint: ({ server }) =>
      `Se agotó el tiempo de espera al conectar con ${server}. Revisa tu red o proxy, o cambia de región de servicio.`,
    // checkNetworkHint carries only the first half of this advice, for use without naming a server
    // or suggesting another region.
    serverNetworkHint: ({ server }) =>
      `No se pudo establecer conexión de red con ${server}. Revisa tu conexión o proxy, o cambia de región de servicio.`,
    checkNetworkHint: 'Revisa tu conexión o proxy.',
    targetServerLabel: ({ server }) => `Servidor de destino: ${server}`,
    retryAction: 'Reintentar',
    switchToGlobal: `Cambiar a Global (${GLOBAL_CLOUD_HOST})`,
    switchToCn: `Cambiar a China continental (${CN_CLOUD_HOST})`,
    rawErrorLabel: 'Detalles técnicos',
  },
  foreignDaemon: {
    title: 'El servicio en segundo plano en uso no es el de esta app',
    body: 'Otro proceso de Norvo (iniciado fuera de esta app) atiende esta ventana; los plugins integrados y las correcciones pueden no coincidir con esta versión.',
    pid: 'Proceso',
    exe: 'Ruta',
    version: 'Versión',
    expectedExe: 'Ruta esperada',
    restart: 'Reiniciar como servicio de esta app',
    restarting: 'Reiniciando…',
    restartFailed: 'No se pudo reiniciar el servicio en segundo plano',
    reasonExe: 'Otro archivo de programa',
    reasonCommit: 'Otra compilación',
    reasonPlugins: 'Faltan plugins integrados',
    restartNote:
      'Esto detiene ese proceso. Si lo inicia tu propio launchd/systemd/script, puede volver a iniciarse.',
  },
  updateBanner: {
    updateAvailable: 'Actualización disponible',
    pressToApply: 'Pulsa para aplicar la actualización.',
    whatsNew: 'Novedades',
    seeLatest: 'Descubre las últimas novedades y mejoras',
    nativeUpdateAvailable: 'Nueva versión de la app disponible',
    tapToUpdateAppStore: 'Ve al App Store para instalarla.',
    tapToUpdatePlayStore: 'Ve a Play Store para instalarla.',
    desktopUpdateAvailable: 'Actualización de escritorio disponible',
    // A missing or empty version takes the second wording, because the test is for a truthy value.
    // "2.4.0" gives "La versión 2.4.0 está lista para instalarse"; without the test, a missing
    // version would print "undefined" in the sentence.
    desktopUpdateSubtitle: ({ version }) =>
      version
        ? `La versión ${version} está lista para instalarse`
        : 'Una nueva versión de escritorio está lista para instalarse',
    downloadingGeneric: 'Descargando la actualización…',
    // progress is on a 0 to 100 scale and rounded beforehand: 42 gives "Descargando... 42%".
    // downloadingGeneric is the wording that needs no figure.
    downloading: ({ progress }) => `Descargando... ${progress}%`,
    readyToRestart: 'Descargada. Reinicia para instalarla.',
    confirmUpdate: 'Instalar',
    restartNow: 'Reiniciar ahora',
    forceNativeTitle: 'Hay que actualizar',
    // Same test as desktopUpdateSubtitle, but version is a minimum here, not the release on offer:
    // "3.1.0" asks for "la versión 3.1.0 o posterior". With none known, the sentence just asks the
    // user to update.
    forceNativeBody: ({ version }) =>
      version
        ? `Esta versión ya no es compatible. Instala la versión ${version} o posterior para continuar.`
        : 'Esta versión ya no es compatible. Actualiza para continuar.',
    forceNativeAction: 'Actualizar ahora',
    forceOtaTitle: 'Actualización importante lista',
    forceOtaBody: 'Se descargó una actualización importante. Reinicia para aplicarla y continuar.',
    forceOtaAction: 'Reiniciar ahora',
    forceOtaDownloading: 'Descargando una actualización importante…',
    forceRetry: 'Reintentar',
    desktopInstallBlockedTitle: `Mueve ${PRODUCT_NAME} a Aplicaciones para recibir actualizaciones`,
    desktopInstallBlockedBody: `${PRODUCT_NAME} se está ejecutando desde una ubicación donde no puede actualizarse. Cierra ${PRODUCT_NAME}, arrástralo a la carpeta Aplicaciones y ábrelo desde allí.`,
    desktopInstallDetails: 'Detalles',
    desktopInstallReasonMountedVolume: 'Ejecutándose desde la imagen de disco montada (DMG)',
    desktopInstallReasonAppTranslocation:
      'Ejecutándose desde una ubicación temporal asignada por macOS (App Translocation)',
    desktopInstallReasonReadOnlyVolume: 'Ejecutándose desde un volumen de solo lectura',
    desktopInstallReasonExternalVolume: 'Ejecutándose desde un disco externo',
    desktopInstallReasonNotWritable: `La carpeta de ${PRODUCT_NAME} no admite escritura`,
    desktopRemoteUpgradeBlocked: `No se puede actualizar a distancia: en ese equipo, mueve ${PRODUCT_NAME} a Aplicaciones y vuelve a abrirlo`,
    desktopUpdateNotApplied: 'La actualización no se aplicó',
    // expected is the version the update aimed for, actual the one running after the restart.
    // Swapped values would still read as a valid sentence with the meaning reversed: 2.4.0 and
    // 2.3.1 say that 2.4.0 was attempted and 2.3.1 came back.
    desktopUpdateNotAppliedBody: ({ expected, actual }) =>
      `Se intentó actualizar a ${expected}, pero ${PRODUCT_NAME} se reinició en ${actual}.`,
    // Kept apart from the body so that it can be left out when no reason is known; an undefined
    // reason would print "Motivo: undefined".
    desktopUpdateNotAppliedReason: ({ reason }) => `Motivo: ${reason}`,
    desktopUpdateRetry: 'Reintentar',
  },
  changelog: {
    // Adds only the word, so a version with its own prefix would double up: "v2.4.0" reads
    // "Versión v2.4.0".
    version: ({ version }) => `Versión ${version}`,
    noEntriesAvailable: 'Todavía no hay notas de la versión',
  },
  commandPalette: {
    placeholder: 'Escribe un comando o busca…',
    newSession: 'Nueva conversación',
    newSessionHint: 'Inicia una conversación nueva',
    sessions: 'Conversaciones',
    allSessions: 'Ver todas las conversaciones',
    allSessionsHint: 'Explora tu historial',
    settingsHint: 'Configura tus preferencias',
    navigation: 'Navegación',
    accountHint: 'Gestiona tu cuenta',
    connectDevice: 'Conectar dispositivo',
    connectDeviceHint: 'Conecta un dispositivo nuevo desde la web',
    switchSession: 'Ir a la conversación',
    recentSessions: 'Conversaciones recientes',
    signOutHint: 'Cierra la sesión de tu cuenta',
    system: 'Sistema',
    developerMenu: 'Menú de desarrollador',
    developerHint: 'Abre las herramientas de desarrollador',
    developer: 'Desarrollador',
    // Builds a name from nothing but the id, inserted in full: "a1b2" gives "Conversación a1b2".
    sessionName: ({ id }) => `Conversación ${id}`,
    general: 'General',
    results: 'Resultados',
  },
  shortcuts: {
    screenTitle: 'Atajos de teclado',
    entrySubtitle: 'Consulta y personaliza los atajos de teclado',
    footer: 'Algunos atajos se pueden activar o desactivar. ⌘ se muestra como Ctrl en Windows y Linux.',
    unavailableTitle: 'Este dispositivo no tiene atajos de teclado',
    unavailableFooter: 'Los atajos de teclado están disponibles en la web y en la app de escritorio.',
    categories: { composer: 'Redactor', session: 'Conversación', navigation: 'Navegación' },
    items: {
      enterToSend: {
        title: 'Enviar mensaje',
        description:
          'Pulsa Intro para enviar. Si está desactivado, Intro inserta un salto de línea y ⌘+Intro envía.',
      },
      steerSend: {
        title: 'Dirigir el turno en curso',
        description:
          'Dirige primero el redactor. Con el redactor vacío, dirige los mensajes en cola en orden FIFO.',
      },
      cyclePermissionMode: {
        title: 'Cambiar de modo de permisos',
        description:
          'Pasa de un modo de permisos a otro (predeterminado, plan, aceptar cambios…) sin salir del redactor.',
      },
      abortTurn: { title: 'Detener al agente', description: 'Interrumpe el turno en curso.' },
      commandPalette: {
        title: 'Paleta de comandos',
        description: 'Abre la paleta de comandos rápidos.',
      },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }) => `Cuenta: ${name}` },
  review: {
    enjoyingApp: '¿Te gusta la app?',
    feedbackPrompt: 'Nos encantaría saber qué opinas.',
    yesILoveIt: 'Sí, me encanta',
    notReally: 'No mucho',
  },
  demo: {
    banner: 'Modo de demostración. Inicia sesión para desbloquear todas las funciones.',
    subtitle: 'Una demostración de tu agente de IA',
    emptyDescription: 'Envía un mensaje para ver cómo funciona Norvo',
    inputPlaceholder: 'Pregúntame lo que quieras…',
    modeLabel: 'Demo',
  },
};
