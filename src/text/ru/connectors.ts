import type { connectors as english } from '../en/connectors';
import type { Translation } from '../textTable';
import { counted } from './plural';

/** How an agent has the user choose where a new connector is mounted. */
const CHOOSE_MOUNT = `Когда он начнёт принимать сообщения, его нужно привязать: непривязанный коннектор отклоняет сообщения. Но куда именно, решаю я. Если это уже сказано в моём запросе, так и сделайте. Иначе спросите меня один раз карточкой выбора (инструмент \`decision\`, mode: choice) с вариантами в таком порядке: 1) «Новый Wobba только для этого коннектора (рекомендуется)» → \`norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>\`; 2) «Этот диалог» → \`norvo-host-cli inbox bind <sourceId>\`; 3) «Другой диалог» → спросите меня, какой, затем \`norvo-host-cli inbox bind <sourceId> <sessionId>\`. Никогда не выбирайте за меня и сами не перечисляйте и не подбирайте другие диалоги.`;

export const connectors: Translation<typeof english> = {
  connectors: {
    title: 'Коннекторы',
    tabConnectors: 'Коннекторы',
    tabMounted: 'Привязанные',
    recommended: 'Рекомендуем',
    connectedHeader: ({ count }) => `Подключено · ${count}`,
    allAvailable: 'Все коннекторы',
    searchPlaceholder: 'Поиск коннекторов',
    noMatch: 'Подходящих коннекторов нет',
    empty: 'Подключать пока нечего',
    categoryAll: 'Все',
    catIphone: 'iPhone',
    catProductivity: 'Продуктивность',
    catCommunication: 'Общение',
    catData: 'Данные',
    catDev: 'Разработка',
    catLife: 'Повседневная жизнь',
    catOther: 'Другое',
    abilityUse: 'Доступен',
    abilityReceive: 'Принимает сообщения',
    stateAvailable: 'Не подключён',
    stateComingSoon: 'Скоро',
    stateAttention: 'Требует внимания',
    statePaused: 'Приостановлен',
    stateConnected: 'Подключён',
    stateUnavailable: 'Недоступно на этом устройстве',
    allowed: 'Разрешено',
    stateNotAllowed: 'Не разрешено',
    stateDenied: 'Запрещено',
    openSettings: 'Открыть настройки',
    advanced: 'Дополнительные настройки',
    directoryNote: 'Из публичного каталога. Norvo его ещё не проверял.',
    directoryConnectPrompt: 'Подключить с помощью Wobba',
    extensionsHint: 'Мессенджеры и сервисы MCP теперь находятся в разделе «Коннекторы».',
    unverified: 'Не проверено',
    connect: 'Подключить',
    typeLabel: ({ platform }) => `Коннектор ${platform}`,
    iphoneFooter:
      'Любое разрешение можно в любой момент отозвать в настройках телефона. Wobba читает данные только по вашей просьбе и спрашивает, прежде чем что-то записать.',
    usableTitle: 'Что может Wobba:',
    usableFooter:
      'Просмотр данных выполняется сразу. Всё, что добавляет или меняет данные, подчиняется режиму разрешений диалога.',
    iphoneNeedsPhone:
      'Чтобы управлять этим, откройте Norvo на iPhone. Только там система может запросить ваше разрешение.',
    calendarName: 'Календарь',
    calendarDesc: 'Просмотр и добавление событий',
    remindersName: 'Напоминания',
    remindersDesc: 'Просмотр, добавление и выполнение напоминаний',
    contactsName: 'Контакты',
    contactsDesc: 'Поиск людей',
    locationName: 'Геопозиция',
    locationDesc: 'Где вы находитесь, когда спрашиваете',
    alarmsName: 'Будильники',
    alarmsDesc: 'Создание, просмотр и отмена будильников и таймеров',
    homeName: 'Дом',
    homeDesc: 'Просмотр и переключение света и розеток',
    healthName: 'Apple Здоровье',
    healthDesc: 'Чтение шагов и сна из приложения «Здоровье», без записи',
    toolCalendarRead: 'Смотреть события',
    toolCalendarWrite: 'Добавить событие',
    toolRemindersRead: 'Смотреть напоминания',
    toolRemindersCreate: 'Добавить напоминание',
    toolRemindersComplete: 'Отметить напоминание выполненным',
    toolContactsSearch: 'Искать в контактах',
    toolLocationCurrent: 'Узнать текущую геопозицию, только пока приложение открыто',
    toolAlarmsList: 'Смотреть будильники и таймеры, заданные через Norvo',
    toolAlarmsSet: 'Создать будильник или таймер',
    toolAlarmsCancel: 'Отменить будильник или таймер',
    toolHomeList: 'Смотреть домашние устройства и их состояние',
    toolHomeSet: 'Включать свет и розетки и менять яркость, но не трогать замки и двери',
    toolHealthSteps: 'Читать данные о шагах',
    toolHealthSleep: 'Читать данные о сне',
    healthAskedByAgent: 'Чтобы ответить на ваш вопрос, агенту нужны данные из приложения «Здоровье».',
    healthSheetBody:
      'Norvo читает шаги и сон только для ответов на вопросы, которые вы задаёте агенту. Он ничего не записывает в «Здоровье» и ничего не передаёт для рекламы.',
    healthSheetReads: 'Читает: шаги, сон',
    healthSheetDetail:
      'Данные получает только агент на вашем собственном компьютере. Наши серверы их не собирают. Чтение происходит только по вашей просьбе и никогда — в фоне.',
    healthSheetStatus: 'Статус',
    healthStateAsked: 'Доступ запрошен. Изменить его по пунктам можно на iPhone.',
    healthManageHint:
      'Шаги и сон можно включить или выключить в Настройках iOS: Конфиденциальность и безопасность → Здоровье → Norvo.',
    healthStateUnavailable: 'Приложение «Здоровье» недоступно на этом устройстве.',
    healthStateNotAsked: 'Доступ не разрешён',
    healthNotNow: 'Не сейчас',
    healthAuthorize: 'Разрешить',
    healthManage: 'Управлять',
  },
  inbox: {
    headerSourcesTitle: 'Привязанные коннекторы',
    headerSourcesEmpty: 'К этому диалогу не привязан ни один коннектор',
    emptyTitle: 'Входящих нет',
    emptyDescription: 'Добавьте друзей, чтобы делиться диалогами.',
    updates: 'Обновления',
    roomsTab: 'Диалоги с коннекторами',
    sourceSessionLink: 'Привязан к диалогу →',
    headerMountAction: 'Привязать коннектор…',
    sourceUnbind: 'Отвязать от этого диалога',
    sourceUnbindConfirmTitle: ({ name }) => `Отвязать «${name}»?`,
    sourceUnbindConfirmBody:
      'Этот диалог перестанет получать сообщения от коннектора. Коннектор останется на связи, но будет отклонять новые сообщения, пока его снова не привяжут к диалогу.',
    sourceUnbindAction: 'Отвязать',
    mountPickerTitle: 'Привязать коннектор к этому диалогу',
    mountPickerEmpty: 'Привязывать нечего. Сначала добавьте коннектор на странице «Коннекторы».',
    mountPickerUnmountedGroup: 'Можно привязать',
    mountPickerMountedElsewhereGroup: 'Привязаны к другим диалогам: при выборе будут перенесены',
    mountPickerBoundHint: ({ session }) => `привязан к диалогу «${session}»`,
    mountConfirmTitle: ({ name }) => `Привязать «${name}» к этому диалогу?`,
    mountConfirmBody: 'Его сообщения будут приходить в этот диалог и сами запускать агента.',
    mountConfirmMoveWarn: ({ name, session }) =>
      `Сейчас «${name}» привязан к диалогу «${session}». Новые сообщения от него туда больше не придут.`,
    mountConfirmPermissionWarn:
      '\u26A0\uFE0F У этого диалога широкие разрешения. Непроверенные сообщения извне будут управлять агентом, который может выполнять команды. Подумайте о том, чтобы сначала сузить разрешения.',
    mountDone: ({ name }) => `«${name}» привязан. Его сообщения теперь приходят в этот диалог.`,
    mountAction: 'Привязать',
    mountFailed: 'Не удалось привязать коннектор',
    stillMounted: ({ name }) =>
      `Сообщения от «${name}» по-прежнему приходят в этот диалог. Попробуйте ещё раз.`,
    manageSources: 'Управлять источниками сообщений',
    sourcesSubtitleSimple:
      'Каждый плагин коннектора сам управляет своим подключением. Личные сообщения и упоминания бота сразу приходят в диалог, к которому привязан коннектор, а у каждой группы под ним есть своя постоянная ветка.',
    availableSources: 'Источники сообщений',
    customSources: 'Другие подключённые источники',
    subscriptionsEmpty: 'Своих подписок пока нет',
    addSubscription: 'Добавить свою подписку',
    seeAll: 'Показать все',
    sourcesTitle: 'Источники сообщений',
    mountedEmpty: 'Привязанных коннекторов пока нет',
    mountedEmptyHint:
      'Коннектор доставляет сообщения только в диалог, к которому привязан. До этого он отклоняет всё входящее. Привяжите коннектор кнопкой «Коннекторы» в диалоге или поручите это агенту при настройке.',
    mountedSummary: ({ count, platforms }) =>
      `${counted(count, 'коннектор', 'коннектора', 'коннекторов')} · ${platforms}`,
    mountedSummaryCount: ({ count }) => counted(count, 'коннектор', 'коннектора', 'коннекторов'),
    mountedExpand: 'Показать',
    mountedCollapse: 'Скрыть',
    unmountAllConfirmTitle: ({ source }) => `Отвязать «${source}» от этого диалога?`,
    unmountManyConfirmTitle: ({ count, conversation }) =>
      `Отвязать ${counted(count, 'коннектор', 'коннектора', 'коннекторов')} от диалога «${conversation}»?`,
    unmountAllConfirmBody:
      'Диалог и его история сохранятся. Коннекторы останутся на связи, но будут отклонять новые сообщения, пока их снова не привяжут.',
    unmountAllAction: 'Отвязать все',
    detailStatusTitle: 'Статус',
    detailReception: 'Приём сообщений',
    detailStopReceiving: 'Остановить приём',
    detailMountTitle: 'Привязанный диалог',
    detailMountFooter:
      'Сообщения приходят только в диалог, к которому привязан коннектор. Без привязки они отклоняются.',
    detailMountedOn: 'Диалог',
    detailOpenConversation: 'Открыть',
    detailUnmountedHint: 'Не привязан: входящие отклоняются',
    detailGroupTitle: 'Сообщения групп',
    detailGroupReceive: 'Принимает',
    detailPermissionTitle: 'Разрешения',
    detailPermissionMode: 'Режим разрешений',
    detailPermissionFooter:
      'Что агент может делать с этими сообщениями, зависит от режима разрешений диалога. Изменить его можно там.',
    detailManageTitle: 'Управление',
    sourceActionResume: 'Возобновить приём',
    sourceActionConnect: 'Подключить',
    sourceActionOpen: 'Открыть диалог',
    sourceActionDiagnose: 'Спросить агента',
    sourceActionMount: 'Привязать…',
    groupAllOn: 'Вкл.',
    groupAllTitle: 'Все сообщения',
    groupAllOff: 'Только @ и личные',
    groupAllPromptTitle: 'Принимать и те сообщения групп, где бот не упомянут через @?',
    groupAllHint:
      'В режиме «Все сообщения» каждое из них сначала читает небольшая модель. Агента будит только то, что требует вашего внимания; полезные новости сохраняются как контекст, а посторонние разговоры пропускаются.',
    groupAllToday: ({ received, woken, noted }) =>
      `Сегодня: получено ${received} · разбудили агента: ${woken} · сохранено: ${noted}`,
    groupAllNoModel:
      'Модель решений недоступна, поэтому в группах агент отвечает только на упоминания. Настройте её: Настройки → Модель решений.',
    migrateVaultStillLocked:
      'Хранилище всё ещё заблокировано. Проверьте пароль-фразу, введённую в терминале, и повторите попытку.',
    migrateNoCredential:
      'В хранилище нет учётных данных бота для этого источника. Подключите его заново, затем перенесите диалог.',
    migrateWorkspaceMismatch:
      'Этот диалог работает в собственной папке, а переносится только рабочее пространство источника: промпт проекта и личная память остались бы здесь. Привяжите коннектор к диалогу, который работает в рабочем пространстве источника, или сначала перенесите туда эти файлы.',
    sourceStatusUnmountedShort: 'Не привязан',
    sourceStatusListening: 'Принимает',
    sourceStatusReconnecting: 'Переподключается',
    sourceStatusPaused: 'Остановлен',
    sourceStatusNotEnabled: 'Не включён',
    sourceStatusConnecting: 'Подключается',
    sourceStatusNotInstalled: 'Не установлен',
    sourceStatusNotConnected: 'Вход не выполнен',
    sourceStatusChecking: 'Проверяется',
    sourceStatusAwaitingFirstMessage: 'На связи, но не привязан: сообщения отклоняются',
    sourceNextPollHint: ({ minutes }) =>
      minutes === 0 ? 'Проверяет новые сообщения сейчас' : `Следующая проверка примерно через ${minutes} мин`,
    sourceUnboundRejected: ({ count, time }) =>
      `Не доставлено ${counted(count, 'сообщение', 'сообщения', 'сообщений')}: коннектор не привязан · последнее ${time}`,
    sourceActionResumeShort: 'Возобновить',
    tabAvailable: 'Доступные',
    tabConnected: 'Подключённые',
    searchConnectors: 'Поиск коннекторов',
    searchNoMatch: 'Подходящих коннекторов нет',
    connectedEmpty: 'Коннекторов пока нет. Подключите один из раздела «Доступные».',
    groupPlatforms: 'Платформы',
    groupOtherSources: 'Другие источники',
    connectAction: 'Подключить',
    addCustomOption: 'Другой источник',
    addCustomOptionHint: 'Нет в списке? Агент настроит его вместе с вами',
    addSourceSimpleHint:
      'Когда коннектор заработает, агент спросит, куда его поместить: к новому Wobba, в этот диалог или в другой. Перенести его можно позже кнопкой «Коннекторы» в любом диалоге.',
    addSourcePickerTitle: 'Выберите мессенджер',
    addSourcePickerHint:
      'Выберите платформу. Агент покажет ботов, которыми уже управляет её инструмент командной строки на компьютере, а вы решите, какого подключить.',
    addAccountOptionHint: ({ label }) => `Добавить: ${label}`,
    addConnectorAccountHint: ({ platform }) => `Подключите свой аккаунт ${platform}`,
    addConnectorBotHint: ({ platform }) => `Выберите или создайте бота ${platform}`,
    disconnectConfirmTitle: 'Остановить приём?',
    disconnectConfirmMessage: ({ name }) =>
      `Сообщения от «${name}» больше не будут приходить. Коннектор, его диалог и история сохранятся, и приём можно будет возобновить.`,
    disconnect: 'Отключить',
    disconnectFailed: 'Не удалось остановить приём. Обновите страницу и повторите попытку.',
    resumeFailed: 'Не удалось возобновить приём. Обновите страницу и повторите попытку.',
    unmountAllFailed: 'Не удалось отвязать',
    groupAllFailed: 'Не удалось изменить приём сообщений групп',
    connectorRenameTitle: 'Переименовать коннектор',
    connectorRenameMessage: ({ source, externalId }) =>
      `Выберите отображаемое имя. ID коннектора (${source}) и ID бота (${externalId}) не изменятся.`,
    connectorRenamePlaceholder: 'Отображаемое имя коннектора',
    connectorRenameEmpty: 'Отображаемое имя не может быть пустым.',
    connectorRenameFailed: 'Не удалось переименовать коннектор',
    connectorRenameCloudBlockedTitle: 'Этот коннектор принадлежит другой машине',
    connectorRenameCloudBlockedBody:
      'Он перенесён на хост сайта и принимает сообщения там. Переименуйте его на той машине.',
    connectorDeleteConfirmTitle: ({ name }) => `Удалить профиль коннектора «${name}» навсегда?`,
    connectorDeleteConfirmBody: ({ platform, source, externalId, listener, session, credential }) =>
      `Платформа: ${platform}
ID коннектора: ${source}
ID бота: ${externalId}
${listener}
${session}
${credential}

Удаление остановит приём на этой машине, отвяжет диалог и удалит ссылку коннектора на учётные данные. Диалог и его история сохранятся. Само значение останется в хранилище, чтобы не потерять общие или восстановимые учётные данные. Бот на стороне платформы не удаляется.`,
    connectorDeleteListenerState: ({ state }) => `Приём на этой машине: ${state}`,
    connectorDeleteSessionBound: ({ session }) => `Привязанный диалог: ${session} (он не удаляется)`,
    connectorDeleteSessionUnbound: 'Привязанный диалог: нет',
    connectorDeleteCredentialConfigured: 'Учётные данные: настроены (значение останется в хранилище)',
    connectorDeleteCredentialMissing: 'Учётные данные: не настроены',
    connectorDeleteAction: 'Удалить профиль коннектора',
    connectorDeleteFailed: 'Не удалось удалить профиль коннектора',
    connectorDeleteCloudBlockedTitle: 'Этот коннектор принадлежит другой машине',
    connectorDeleteCloudBlockedBody: ({ status }) =>
      `Он перенесён на хост сайта и принимает сообщения там (${status}). Удалите его на той машине, а не сохранённый здесь профиль.`,
    connectorDeleteDoneTitle: 'Профиль коннектора удалён',
    connectorDeleteDoneBody: ({ platform, externalId }) =>
      `Профиля на этой машине больше нет, но бот на платформе ${platform} ещё существует (внешний ID: ${externalId}). Поручить агенту проверить именно этого бота и помочь остановить или удалить его? Вы увидите задание до отправки.`,
    connectorDeleteBotCleanupAction: 'Поручить агенту',

    // What agents are asked to do, in the words of the user who sends it. They fill in what stands in angle brackets.
    addAccountAgentPrompt: ({ templateId, pluginId, skill }) =>
      [
        `Добавьте коннектор бота по шаблону «${templateId}» (владелец шаблона: ${pluginId}).`,
        `Сначала активируйте общий навык norvo-inbox, затем навык платформы ${skill}.`,
        'Только на чтение перечислите всех пользователей или профили и всех ботов, которыми управляет инструмент командной строки платформы с выполненным на этом компьютере входом, с именем и постоянным внешним ID каждого бота, и дайте мне выбрать одного. Никогда не берите по умолчанию первого или текущего бота. Прежде чем создавать нового бота, попросите моего подтверждения.',
        'Сохраните полный набор учётных данных выбранного бота только через закрытый импортёр навыка платформы, под ключом хранилища этого экземпляра. Никогда не читайте и не разбивайте учётные данные вручную и не допускайте их открытого текста в чат, аргументы команд, журналы или обычный вывод инструментов.',
        `Затем создайте экземпляр или используйте существующий: \`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <lower-case-label-without-secrets> --external-id <stableBotId> --credential-key <vaultKeyFromTheImporter> --id <stableSourceId> --name <displayName>\`, и подтвердите через \`norvo-host-cli inbox status\`, что именно этот ID источника принимает сообщения.`,
        CHOOSE_MOUNT,
        'Подтвердите bound=true через `norvo-host-cli inbox rooms <sourceId>`.',
        'Затем простыми словами скажите мне, куда он привязан: мои личные сообщения приходят в этот диалог, а каждая группа и каждая личная переписка с другими людьми получает под ним постоянную ветку. Чтобы перенести его позже, я привяжу его кнопкой «Коннекторы» в другом диалоге, и здесь он отвяжется сам.',
      ].join(' '),

    addSourceAgentPrompt: [
      'Подключите новый источник сообщений.',
      'Сначала найдите шаблон коннектора, который настраивается на аккаунт. Если он есть, действуйте так: навык платформы перечисляет экземпляры → я выбираю один → его учётные данные импортируются закрыто → вы создаёте экземпляр коннектора и на этом останавливаетесь.',
      CHOOSE_MOUNT,
      'Никогда не создавайте статический источник там, где есть шаблон. Рассматривайте собственный лёгкий источник, только если ни один шаблон не поддерживает протокол.',
    ].join(' '),

    connectAgentPrompt: ({ name, id, sourceId, skill }) =>
      [
        `Проведите диагностику существующего источника сообщений «${name}» (ID плагина: ${id}, точный ID источника: ${sourceId}).`,
        `Сначала активируйте навык ${skill}. Не создавайте бота, не принимайте ID шаблона за ID экземпляра и не трогайте установленные файлы плагина.`,
        'Проверьте именно этот источник и `norvo-host-cli inbox status`. Если его нужно восстановить, выполните `norvo-host-cli inbox resume` только для этого точного ID источника и подтвердите, что он снова принимает сообщения.',
      ].join(' '),

    /** `nameInCommand` is the name as a shell takes it between double quotes. */
    mountAskAgentPrompt: ({ name, nameInCommand, sourceId }) =>
      [
        `Коннектор «${name}» ещё не привязан ни к одному диалогу, поэтому его сообщения отклоняются.`,
        'Активируйте навык norvo-inbox, затем спросите меня, куда его привязать, карточкой выбора (инструмент `decision`, mode: choice) с вариантами в таком порядке:',
        `1) «Новый Wobba только для этого коннектора (рекомендуется)» → \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\`;`,
        `2) «Этот диалог» → \`norvo-host-cli inbox bind ${sourceId}\`;`,
        `3) «Другой диалог» → спросите меня, какой, затем \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`.`,
        'Никогда не выбирайте за меня.',
        `После этого подтвердите bound=true через \`norvo-host-cli inbox rooms ${sourceId}\` и одним предложением скажите мне, куда он привязан и как будут приходить его сообщения.`,
      ].join(' '),

    connectorDeleteBotAgentPrompt: ({ platform, source, externalId, displayName }) =>
      [
        'Удалён только локальный профиль коннектора. Теперь оцените, нужно ли отключить его бота на стороне платформы или удалить навсегда.',
        `Платформа: ${platform}; прежний ID коннектора: ${source}; постоянный внешний ID бота: ${externalId}; отображаемое имя: ${displayName}.`,
        `Активируйте навык norvo-inbox и навык платформы ${platform}.`,
        'Ещё раз только на чтение перечислите ботов платформы и найдите именно этот постоянный внешний ID. Никогда не используйте текущего, заданного по умолчанию или первого бота и никогда не читайте и не показывайте учётные данные.',
        'Объясните, может ли платформа остановить бота, снять его с публикации или удалить и что означает каждое из этих действий. Дайте мне выбрать и попросите подтвердить ещё раз, прежде чем что-либо менять на стороне платформы.',
        'Если вы не можете доказать, что это именно тот бот, остановитесь и сообщите об этом, не трогая других.',
      ].join(' '),
  },
  connectorMigration: {
    moveToSite: 'Перенести на сайт',
    noSites: 'Нет доступных сайтов',
    noSitesHint:
      'Чтобы работать 24/7, коннектору нужен собственный хост сайта. Создайте сайт в разделе «Сайты»: агент установится на нём сам, после чего туда можно перенести этот коннектор и его диалог.',
    selectHost: 'Выберите хост сайта',
    trustWarning:
      'После переноса этот диалог сможет читать и изменять файлы хоста и содержимое сайта. Убедитесь, что доверяете каждой подключённой группе и каждому контакту.',
    deliveryAndBillingHint:
      'Приём приостановится на несколько секунд; платформа сохранит сообщения и доставит их позже. Перенос ничего не стоит: хост уже оплачивается помесячно.',
    deliveryGap:
      'Приём приостановится на несколько секунд; платформа сохранит сообщения и доставит их позже.',
    title: ({ name }) => `Перенести «${name}» на сайт`,
    summary: ({ count, size }) =>
      `Перенести сообщений: ${count} (${size}). Полная резервная копия останется на этом компьютере; прекратится только приём.`,
    hostCapacity: ({ memory, used, capacity }) => `${memory} ГБ · диалогов коннекторов: ${used}/${capacity}`,
    capacityWarning: ({ memory, capacity, used }) =>
      `Для этого хоста (${memory} ГБ ОЗУ) рекомендуется диалогов коннекторов: не более ${capacity}; сейчас их ${used}. Если добавить ещё, ответы могут замедлиться.`,
  },
};
