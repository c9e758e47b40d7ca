import type { connectors as english } from '../en/connectors';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

/** How an agent has the user choose where a new connector is mounted. */
const CHOOSE_MOUNT =
  'Una vez escuchando hay que montarlo (un Conector desmontado rechaza los mensajes), pero dónde lo decido yo: si ya lo dije en esta petición, hazlo así; si no, pregúntame una vez con una tarjeta de elección (herramienta `decision`, mode: choice) con estas opciones, en este orden: 1) «Un Wobba nuevo solo para este conector (recomendado)» → `norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>`; 2) «Esta conversación» → `norvo-host-cli inbox bind <sourceId>`; 3) «Otra conversación» → pregúntame cuál y luego `norvo-host-cli inbox bind <sourceId> <sessionId>`. Nunca elijas por mí, y no listes ni elijas otras sesiones por tu cuenta.';

export const connectors: Translation<typeof english> = {
  connectors: {
    title: 'Conectores',
    tabConnectors: 'Conectores',
    tabMounted: 'Montados',
    recommended: 'Recomendados',
    connectedHeader: ({ count }) => `Conectados · ${count}`,
    allAvailable: 'Todos los conectores',
    searchPlaceholder: 'Buscar conectores',
    noMatch: 'Ningún conector coincide',
    empty: 'Todavía no hay nada que conectar',
    categoryAll: 'Todos',
    catIphone: 'iPhone',
    catProductivity: 'Productividad',
    catCommunication: 'Mensajería',
    catData: 'Datos',
    catDev: 'Desarrollo',
    catLife: 'Vida diaria',
    catOther: 'Otros',
    abilityUse: 'Se puede usar',
    abilityReceive: 'Recibe mensajes',
    stateAttention: 'Requiere atención',
    statePaused: 'En pausa',
    stateConnected: 'Conectado',
    stateAvailable: 'Sin conectar',
    stateComingSoon: 'Próximamente',
    stateUnavailable: 'No disponible en este dispositivo',
    allowed: 'Permitido',
    stateNotAllowed: 'Sin permiso',
    stateDenied: 'Denegado',
    openSettings: 'Abrir Ajustes',
    unverified: 'Sin verificar',
    connect: 'Conectar',
    advanced: 'Ajustes avanzados',
    directoryNote: 'Procede de un directorio público. Norvo aún no lo ha probado.',
    directoryConnectPrompt: 'Conectar con Wobba',
    extensionsHint: 'Las plataformas de mensajería y los servicios MCP están ahora en Conectores.',
    typeLabel: ({ platform }) => `Conector ${platform}`,
    iphoneFooter:
      'Puedes retirar cualquier permiso en los Ajustes de iOS cuando quieras. Wobba solo lee cuando se lo pides y te pregunta antes de escribir.',
    usableTitle: 'Lo que Wobba puede hacer',
    usableFooter:
      'Las consultas se hacen al momento. Todo lo que añada o cambie datos sigue el modo de permisos de la conversación.',
    iphoneNeedsPhone:
      'Abre Norvo en tu iPhone para gestionarlo. El aviso de permisos del sistema solo aparece allí.',
    calendarName: 'Calendario',
    calendarDesc: 'Ver y añadir eventos',
    remindersName: 'Recordatorios',
    remindersDesc: 'Ver, añadir y completar recordatorios',
    contactsName: 'Contactos',
    contactsDesc: 'Buscar personas',
    locationName: 'Ubicación',
    locationDesc: 'Saber dónde estás cuando preguntas',
    alarmsName: 'Alarmas',
    alarmsDesc: 'Crear, ver y cancelar alarmas y temporizadores',
    homeName: 'Casa',
    homeDesc: 'Ver, encender y apagar tus luces y enchufes',
    healthName: 'Salud de Apple',
    healthDesc: 'Leer los pasos y el sueño de Salud, sin escribir nunca',
    toolCalendarRead: 'Ver eventos',
    toolCalendarWrite: 'Añadir un evento',
    toolRemindersRead: 'Ver recordatorios',
    toolRemindersCreate: 'Añadir un recordatorio',
    toolRemindersComplete: 'Completar un recordatorio',
    toolContactsSearch: 'Buscar contactos',
    toolLocationCurrent: 'Obtener tu ubicación actual, solo con la app abierta',
    toolAlarmsList: 'Ver alarmas y temporizadores de Norvo',
    toolAlarmsSet: 'Crear una alarma o un temporizador',
    toolAlarmsCancel: 'Cancelar una alarma o un temporizador',
    toolHomeList: 'Ver los accesorios de casa y su estado',
    toolHomeSet: 'Encender o apagar luces y enchufes y ajustar el brillo, nunca cerraduras ni puertas',
    toolHealthSteps: 'Leer los pasos',
    toolHealthSleep: 'Leer el sueño',
    healthAskedByAgent: 'El agente necesita leer datos de Salud para responder a tu pregunta.',
    healthSheetBody:
      'Norvo lee tus pasos y tu sueño solo para responder a lo que preguntas al agente. No escribe nada en Salud ni envía nada con fines publicitarios.',
    healthSheetReads: 'Lee: pasos y sueño',
    healthSheetDetail:
      'Los datos llegan solo al agente de tu propio equipo. Nuestros servidores no los recogen. Se leen únicamente cuando preguntas, nunca en segundo plano.',
    healthSheetStatus: 'Estado',
    healthStateAsked: 'Ya se solicitó el acceso. Puedes cambiar cada dato en tu iPhone.',
    healthManageHint:
      'En Ajustes de iOS > Privacidad y seguridad > Salud > Norvo puedes activar o desactivar pasos y sueño.',
    healthStateUnavailable: 'Salud no está disponible en este dispositivo.',
    healthStateNotAsked: 'Sin autorizar',
    healthNotNow: 'Ahora no',
    healthAuthorize: 'Autorizar',
    healthManage: 'Gestionar',
  },
  inbox: {
    headerSourcesTitle: 'Conectores montados',
    headerMountAction: 'Montar un conector…',
    headerSourcesEmpty: 'No hay ningún conector montado en esta conversación',
    emptyTitle: 'Tu bandeja de entrada está vacía',
    emptyDescription: 'Conecta con amigos para empezar a compartir conversaciones.',
    updates: 'Novedades',
    roomsTab: 'Conversaciones montadas',
    sourceSessionLink: 'Montado en una conversación →',
    sourceUnbind: 'Desmontar de esta conversación',
    sourceUnbindConfirmTitle: ({ name }) => `¿Desmontar “${name}”?`,
    sourceUnbindConfirmBody:
      'Esta conversación dejará de recibir mensajes de este conector. Seguirá escuchando, pero rechazará los mensajes nuevos hasta que vuelva a montarse en una conversación.',
    sourceUnbindAction: 'Desmontar',
    mountPickerTitle: 'Montar un conector en esta conversación',
    mountPickerEmpty: 'No hay ningún conector que montar. Añade antes uno en la página Conectores.',
    mountPickerUnmountedGroup: 'Listos para montar',
    mountPickerMountedElsewhereGroup: 'Montados en otro sitio: al elegir uno, se mueve aquí',
    mountPickerBoundHint: ({ session }) => `montado en “${session}”`,
    mountConfirmTitle: ({ name }) => `¿Montar “${name}” en esta conversación?`,
    mountConfirmBody: 'Sus mensajes llegarán a esta conversación y activarán al agente por sí solos.',
    mountConfirmMoveWarn: ({ name, session }) =>
      `“${name}” está montado actualmente en “${session}”; al moverlo, esa conversación dejará de recibir mensajes nuevos.`,
    mountConfirmPermissionWarn:
      '\u26A0\uFE0F Esta conversación funciona con un modo de permisos amplio. El contenido externo y no confiable dirigirá a un agente que puede ejecutar comandos; considera bajar primero los permisos.',
    mountAction: 'Montar',
    mountFailed: 'No se pudo montar el conector',
    stillMounted: ({ name }) =>
      `Los mensajes de “${name}” siguen llegando a esta conversación. Inténtalo de nuevo.`,
    mountDone: ({ name }) => `“${name}” montado. Sus mensajes llegan ahora a esta conversación.`,
    seeAll: 'Ver todo',
    sourcesTitle: 'Fuentes de mensajes',
    manageSources: 'Gestionar fuentes de mensajes',
    sourcesSubtitleSimple:
      'Cada plugin de conector controla su propia conexión. Los mensajes directos y las menciones al bot llegan al momento a la conversación donde está montado el conector, y cada grupo tiene debajo su propio hilo permanente.',
    availableSources: 'Fuentes de mensajes',
    customSources: 'Otras fuentes conectadas',
    subscriptionsEmpty: 'Todavía no hay suscripciones personalizadas',
    addSubscription: 'Añadir suscripción personalizada',
    mountedEmpty: 'Todavía no hay ningún conector montado',
    mountedEmptyHint:
      'Un conector solo entrega mensajes a la conversación donde está montado. Hasta entonces rechaza lo que llega. Monta uno desde el control de Conectores de una conversación o deja que el agente lo monte al configurarlo.',
    mountedSummary: ({ count, platforms }) =>
      `${count} ${plural({ count, singular: 'conector', plural: 'conectores' })} · ${platforms}`,
    mountedSummaryCount: ({ count }) =>
      `${count} ${plural({ count, singular: 'conector', plural: 'conectores' })}`,
    mountedExpand: 'Mostrar',
    mountedCollapse: 'Ocultar',
    unmountAllConfirmTitle: ({ source }) => `¿Desmontar ${source} de esta conversación?`,
    unmountManyConfirmTitle: ({ count, conversation }) =>
      `¿Desmontar ${count} conectores de «${conversation}»?`,
    unmountAllConfirmBody:
      'La conversación y su historial se conservan. Los conectores siguen escuchando, pero rechazan los mensajes nuevos hasta que vuelvan a montarse.',
    unmountAllAction: 'Desmontar todos',
    detailStatusTitle: 'Estado',
    detailReception: 'Recepción',
    detailStopReceiving: 'Dejar de recibir',
    detailMountTitle: 'Conversación montada',
    detailMountFooter:
      'Los mensajes solo llegan a la conversación donde está montado este conector. Sin ella se rechazan.',
    detailMountedOn: 'Conversación',
    detailOpenConversation: 'Abrir',
    detailUnmountedHint: 'Sin montar: se rechaza lo que llega',
    detailGroupTitle: 'Mensajes de grupo',
    detailGroupReceive: 'Recibe',
    detailPermissionTitle: 'Permisos',
    detailPermissionMode: 'Modo de permisos',
    detailPermissionFooter:
      'Lo que el agente puede hacer con estos mensajes depende del modo de permisos de la conversación. Cámbialo allí.',
    detailManageTitle: 'Gestionar',
    sourceActionResume: 'Reanudar recepción',
    sourceActionDiagnose: 'Preguntar al agente',
    sourceActionMount: 'Montar…',
    sourceActionConnect: 'Conectar',
    sourceActionOpen: 'Abrir conversación',
    groupAllTitle: 'Todos los mensajes',
    groupAllOn: 'Activado',
    groupAllOff: 'Solo @ y MD',
    groupAllHint:
      'Con «Todos los mensajes», un modelo pequeño lee antes cada uno. Solo lo que te necesita activa al agente, las novedades útiles se guardan como contexto y las charlas al margen se ignoran.',
    groupAllPromptTitle: '¿Recibir también los mensajes de grupo que no mencionen al bot con @?',
    groupAllToday: ({ received, woken, noted }) =>
      `Hoy: ${received} recibidos · ${woken} activaron al agente · ${noted} guardados`,
    groupAllNoModel:
      'Modelo de decisión no disponible: los grupos solo responden a @. Configúralo en Ajustes › Modelo de decisión.',
    migrateVaultStillLocked:
      'La bóveda sigue bloqueada. Revisa la contraseña que escribiste en el terminal e inténtalo de nuevo.',
    migrateNoCredential:
      'La bóveda no tiene ninguna credencial de bot para esta fuente. Vuelve a conectarla y mueve después la conversación.',
    migrateWorkspaceMismatch:
      'Esta conversación trabaja en una carpeta propia, pero solo se mueve el espacio de trabajo de la fuente: sus instrucciones de proyecto y su memoria privada se quedarían atrás. Monta el conector en una conversación que trabaje en el espacio de trabajo de la fuente, o mueve allí antes esos archivos.',
    sourceStatusUnmountedShort: 'Sin montar',
    sourceStatusListening: 'Escuchando',
    sourceStatusReconnecting: 'Reconectando',
    sourceStatusPaused: 'Detenido',
    sourceStatusNotEnabled: 'Sin activar',
    sourceStatusConnecting: 'Conectando',
    sourceStatusNotInstalled: 'Sin instalar',
    sourceStatusNotConnected: 'Sin sesión iniciada',
    sourceStatusChecking: 'Comprobando',
    sourceStatusAwaitingFirstMessage: 'Escuchando, pero sin montar: se rechazan los mensajes',
    sourceNextPollHint: ({ minutes }) =>
      Number(minutes) <= 0 ? 'Próxima consulta ahora mismo' : `Próxima consulta en ~${minutes} min`,
    sourceUnboundRejected: ({ count, time }) =>
      `${count} ${plural({ count, singular: 'mensaje no entregado', plural: 'mensajes no entregados' })} (sin montar) · último ${time}`,
    sourceActionResumeShort: 'Reanudar',
    tabAvailable: 'Disponibles',
    tabConnected: 'Conectados',
    searchConnectors: 'Buscar conectores',
    searchNoMatch: 'Ningún conector coincide',
    connectedEmpty: 'Todavía no hay conectores. Conecta uno en «Disponibles».',
    groupPlatforms: 'Plataformas',
    groupOtherSources: 'Otras fuentes',
    connectAction: 'Conectar',
    addCustomOption: 'Otra fuente',
    addCustomOptionHint: '¿No está en la lista? Un agente la configura contigo',
    addSourceSimpleHint:
      'Cuando el conector esté activo, el Agente te preguntará dónde ponerlo: un Wobba nuevo, esta conversación u otra. Puedes moverlo después desde el control de Conectores de cualquier conversación.',
    addSourcePickerTitle: 'Elige una plataforma de mensajería',
    addSourcePickerHint:
      'Elige una plataforma. El agente te mostrará los bots que ya gestiona su herramienta de línea de comandos en el equipo, y tú eliges cuál conectar.',
    addAccountOptionHint: ({ label }) => `Añadir ${label}`,
    addConnectorAccountHint: ({ platform }) => `Conecta una cuenta de ${platform}`,
    addConnectorBotHint: ({ platform }) => `Elige un bot de ${platform} existente o crea uno nuevo`,
    disconnectConfirmTitle: '¿Dejar de recibir?',
    disconnectConfirmMessage: ({ name }) =>
      `Dejar de recibir mensajes de “${name}” conservando la instancia del Conector, el enlace de sesión y el historial. Puedes reanudarlo más tarde.`,
    disconnect: 'Desconectar',
    disconnectFailed: 'No se pudo detener la recepción. Actualiza e inténtalo de nuevo.',
    resumeFailed: 'No se pudo reanudar la recepción. Actualiza e inténtalo de nuevo.',
    unmountAllFailed: 'No se pudo desmontar',
    groupAllFailed: 'No se pudo cambiar qué mensajes de grupo llegan',
    connectorRenameTitle: 'Cambiar nombre del conector',
    connectorRenameMessage: ({ source, externalId }) =>
      `Define un nombre visible personalizado. El ID del conector (${source}) y el ID del bot (${externalId}) no cambiarán.`,
    connectorRenamePlaceholder: 'Nombre visible del conector',
    connectorRenameEmpty: 'El nombre visible no puede estar vacío.',
    connectorRenameFailed: 'No se pudo cambiar el nombre del conector',
    connectorRenameCloudBlockedTitle: 'Este conector pertenece a otro equipo',
    connectorRenameCloudBlockedBody:
      'Se ha movido a un host del sitio y escucha allí; cámbiale el nombre en ese equipo.',
    connectorDeleteConfirmTitle: ({ name }) =>
      `¿Eliminar de forma permanente el perfil de conector “${name}”?`,
    connectorDeleteConfirmBody: ({ platform, source, externalId, listener, session, credential }) =>
      `Plataforma: ${platform}
ID del conector: ${source}
ID del bot: ${externalId}
${listener}
${session}
${credential}

Eliminar detiene la escucha local, desmonta la sesión y quita la referencia de credencial de la instancia de este perfil de conector. La sesión y el historial del chat se conservan. Para no borrar una credencial compartida o recuperable, el valor de la bóveda se conserva por defecto. El bot del proveedor no se elimina automáticamente.`,
    connectorDeleteListenerState: ({ state }) => `Escucha local: ${state}`,
    connectorDeleteSessionBound: ({ session }) =>
      `Sesión montada: ${session} (la sesión en sí no se eliminará)`,
    connectorDeleteSessionUnbound: 'Sesión montada: ninguna',
    connectorDeleteCredentialConfigured: 'Credencial: configurada (su valor se conserva en la bóveda)',
    connectorDeleteCredentialMissing: 'Credencial: sin configurar',
    connectorDeleteAction: 'Eliminar perfil de conector',
    connectorDeleteFailed: 'No se pudo eliminar el perfil de conector',
    connectorDeleteCloudBlockedTitle: 'Este conector pertenece a otro equipo',
    connectorDeleteCloudBlockedBody: ({ status }) =>
      `Estado de propiedad: ${status}. Se ha movido a un host del sitio y escucha allí; elimínalo en ese equipo en lugar de quitar el perfil local conservado.`,
    connectorDeleteDoneTitle: 'Perfil de conector eliminado',
    connectorDeleteDoneBody: ({ platform, externalId }) =>
      `El perfil de conector local ya no existe, pero el bot de ${platform} (${externalId}) sigue en la plataforma del proveedor. ¿Abrir un borrador del agente para volver a comprobar el bot exacto y guiar el cierre o la eliminación permanente?`,
    connectorDeleteBotCleanupAction: 'Preguntar al agente',

    // What agents are asked to do, in the words of the user who sends it. They fill in what stands in angle brackets.
    addAccountAgentPrompt: ({ templateId, pluginId, skill }) =>
      [
        `Añade un Bot Connector “${templateId}” (propietario de la plantilla: ${pluginId}).`,
        `Activa la Skill genérica norvo-inbox y luego la Skill de plataforma ${skill}.`,
        'Lista solo en lectura cada usuario/perfil y bot que gestiona la CLI autenticada localmente, mostrando el nombre de cada bot y su ID externo estable, y pídeme que elija uno; nunca elijas implícitamente el primero o el actual. Confirma antes de crear un bot remoto.',
        'Usa solo el importador privado de la Skill de plataforma para guardar el paquete completo de credenciales del bot elegido bajo una clave de bóveda de la instancia; nunca recuperes ni separes credenciales a mano, y el texto en claro no debe entrar en el chat, argv, logs ni en la salida normal de herramientas.',
        `Después crea o reutiliza la instancia con \`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <etiqueta-minúscula-sin-secretos> --external-id <stableBotId> --credential-key <importerReturnedVaultKey> --id <stableSourceId> --name <displayName>\`, y demuestra que ese sourceId exacto llega a estar escuchando en \`norvo-host-cli inbox status\`.`,
        CHOOSE_MOUNT,
        'Confirma bound=true con `norvo-host-cli inbox rooms <sourceId>`.',
        'Luego dime con palabras sencillas en qué conversación quedó montado: mis propios MD llegan directamente a esa conversación, mientras que los grupos y los MD de otras personas tienen cada uno un hilo permanente debajo; para moverlo después, móntalo desde el control de Conectores de la conversación destino y el anterior se desmonta automáticamente.',
      ].join(' '),

    addSourceAgentPrompt: [
      'Conecta una nueva fuente de mensajes.',
      'Primero busca una plantilla de Conector instanciada con una cuenta. Si existe, sigue este orden: la Skill de la plataforma enumera las instancias → el usuario elige una → importación privada de credenciales → crear la instancia del Conector, y ahí termina.',
      CHOOSE_MOUNT,
      'No crees una fuente estática para una plantilla existente. Evalúa una fuente personalizada ligera solo cuando ninguna plantilla admita el protocolo.',
    ].join(' '),

    connectAgentPrompt: ({ name, id, sourceId, skill }) =>
      [
        `Diagnostica la fuente de mensajes existente “${name}” (ID del plugin: ${id}, ID exacto de la fuente: ${sourceId}).`,
        `Activa primero la Skill ${skill}. No crees un bot, no trates un ID de plantilla como ID de instancia ni modifiques los archivos del plugin instalado.`,
        'Inspecciona esta fuente exacta y `norvo-host-cli inbox status`; si hace falta recuperarla, ejecuta `norvo-host-cli inbox resume` solo para este ID exacto de fuente y demuestra que llega a estar escuchando.',
      ].join(' '),

    mountAskAgentPrompt: ({ name, nameInCommand, sourceId }) =>
      [
        `El conector «${name}» todavía no está montado en ninguna conversación, así que sus mensajes se están rechazando.`,
        'Activa la Skill norvo-inbox y luego pregúntame dónde montarlo con una tarjeta de elección (herramienta `decision`, mode: choice), en este orden:',
        `1) «Un Wobba nuevo solo para este conector (recomendado)» → \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\`;`,
        `2) «Esta conversación» → \`norvo-host-cli inbox bind ${sourceId}\`;`,
        `3) «Otra conversación» → pregúntame cuál y luego \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`.`,
        'Nunca elijas por mí.',
        `Después confirma bound=true con \`norvo-host-cli inbox rooms ${sourceId}\` y dime en una frase dónde quedó montado y cómo llegarán los mensajes.`,
      ].join(' '),

    connectorDeleteBotAgentPrompt: ({ platform, source, externalId, displayName }) =>
      [
        'Solo eliminé el perfil de conector local. Ahora evalúa si conviene desactivar o eliminar de forma permanente el bot del proveedor correspondiente.',
        `Plataforma: ${platform}; ID anterior del conector: ${source}; ID externo estable del bot: ${externalId}; nombre visible: ${displayName}.`,
        `Activa la Skill norvo-inbox y la Skill de plataforma ${platform}.`,
        'Vuelve a inventariar en solo lectura los bots de la plataforma y compara este ID externo estable exacto; nunca uses el bot actual, predeterminado o el primero, y nunca leas ni muestres credenciales.',
        'Explica si la plataforma admite detener, despublicar o eliminar permanentemente y las consecuencias de cada opción. Pídeme que elija explícitamente y vuelva a confirmar antes de cualquier escritura en el proveedor.',
        'Si no se puede demostrar la identidad exacta, detente sin tocar otro bot.',
      ].join(' '),
  },
  connectorMigration: {
    moveToSite: 'Mover a un sitio',
    noSites: 'No hay sitios disponibles',
    noSitesHint:
      'Un conector necesita tu propio host de sitio para funcionar 24/7. Crea un sitio en Sitios; su Agente se instala automáticamente y después podrás mover este conector y su conversación allí.',
    selectHost: 'Elegir host del sitio',
    trustWarning:
      'Después de moverla, esta conversación podrá leer y escribir los archivos del host y el contenido del sitio. Asegúrate de confiar en todos los grupos y contactos conectados.',
    deliveryAndBillingHint:
      'La recepción se detiene unos segundos; la plataforma guarda los mensajes y los entrega después. Moverla no cuesta nada más, porque el sitio ya se factura cada mes.',
    deliveryGap:
      'La recepción se detiene unos segundos; la plataforma guarda los mensajes y los entrega después.',
    title: ({ name }) => `Mover “${name}” a un sitio`,
    summary: ({ count, size }) =>
      `Mover ${count} ${plural({ count, singular: 'mensaje', plural: 'mensajes' })} (${size}). Se mantiene una copia de seguridad completa en este equipo; solo se detiene la recepción.`,
    hostCapacity: ({ memory, used, capacity }) =>
      `${memory} GiB · ${used}/${capacity} conversaciones de conectores`,
    capacityWarning: ({ memory, capacity, used }) =>
      `Este host (${memory} GiB de RAM) se recomienda para hasta ${capacity} conversaciones de conectores; actualmente aloja ${used}. Añadir más puede ralentizar las respuestas.`,
  },
};
