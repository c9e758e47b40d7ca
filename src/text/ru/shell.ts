/*
 * Supplies the Russian wording for the parts of the app around a conversation: startup failures,
 * the background service, updates, the command palette, shortcuts, the sidebar, the review prompt
 * and the demo. Values reach these texts in two ways. The product name and the two region hosts
 * are imported constants, placed in their strings once, when the module loads. Values known only
 * at run time, such as a server, a version or a percentage, arrive through functions that take one
 * object and build the string on each call. Those functions depend on nothing but their argument,
 * so they can be called in any order and as often as needed.
 */
import { PRODUCT_NAME } from '@/config/branding';
import type { shell as english } from '../en/shell';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { Translation } from '../textTable';

/**
 * Function entries receive their values by name, not by position, so a Russian sentence may place
 * them wherever its word order needs. The names inside the braces must therefore stay the same as
 * those the callers pass, even when the wording changes.
 */
export const shell: Translation<typeof english> = {
  startupDiagnostic: {
    // The error text is appended as it comes, so a message written in English stays English after
    // the Russian prefix.
    startFailed: ({ error }) => `Приложение запустилось не полностью: ${error}`,
    daemonFailedTitle: 'Не удалось запустить локальную фоновую службу',
    daemonKindBinaryNotFound: 'Файл программы службы не найден. Обычно помогает переустановка приложения.',
    daemonKindSpawnFailed:
      'Операционная система не разрешила запустить фоновый процесс. Проверьте его разрешения и антивирус.',
    daemonKindSocketTimeout: 'Служба запустилась, но её канал IPC не ответил вовремя.',
    daemonKindTimeout: 'Подключение к локальной фоновой службе занимает больше времени, чем обычно.',
    // The path is neither shortened nor quoted, so spaces in it appear as they are and the user
    // can copy the text after the colon.
    daemonLogPathLabel: ({ path }) => `Файл журнала: ${path}`,
    daemonRetryButton: 'Перезапустить локальную службу',
    daemonRetryingButton: 'Перезапуск…',
    proxyRefusedTitle: 'Не удалось подключиться через системный прокси',
    // `server` is the destination that could not be reached, not the proxy's own address; the
    // sentence speaks of the proxy only in general terms. The advice has two ways out: start the
    // proxy app again, or turn the system proxy off.
    proxyRefusedHint: ({ server }) =>
      `Не удалось связаться с ${server} через локальный прокси. Возможно, приложение прокси или VPN закрыто, а системный прокси ещё включён. Откройте приложение снова или выключите системный прокси, затем повторите попытку.`,
    // The server texts put the same value after «к», «с» and «от», which call for different cases.
    // That reads correctly only for a name that is not declined, such as a host name; a Russian
    // noun passed here would need a different ending in each.
    serverUnreachableTitle: ({ server }) => `Не удаётся подключиться к ${server}`,
    // For a server that gave no answer in time, as opposed to a connection that was never made,
    // which has its own text below. Both suggest checking the network or proxy, or changing the
    // service region.
    serverTimeoutHint: ({ server }) =>
      `Превышено время ожидания ответа от ${server}. Проверьте сеть или прокси либо смените регион сервиса.`,
    // Says that no connection was established at all, so the advice starts with the internet
    // connection itself.
    serverNetworkHint: ({ server }) =>
      `Не удалось установить сетевое соединение с ${server}. Проверьте подключение к интернету или прокси либо смените регион сервиса.`,
    checkNetworkHint: 'Проверьте подключение к интернету или прокси.',
    // The colon keeps the server name outside the grammar of the sentence, so no case ending
    // matters here.
    targetServerLabel: ({ server }) => `Целевой сервер: ${server}`,
    retryAction: 'Повторить',
    switchToGlobal: `Переключиться на глобальный регион (${GLOBAL_CLOUD_HOST})`,
    switchToCn: `Переключиться на материковый Китай (${CN_CLOUD_HOST})`,
    rawErrorLabel: 'Технические сведения',
  },
  foreignDaemon: {
    title: 'Фоновая служба запущена не этим приложением',
    body: 'Это окно обслуживает другой фоновый процесс Norvo (запущенный не этим приложением), поэтому встроенные плагины и исправления могут не соответствовать этой версии.',
    pid: 'Процесс',
    exe: 'Путь',
    version: 'Версия',
    expectedExe: 'Ожидаемый путь',
    restart: 'Перезапустить как фоновую службу этого приложения',
    restarting: 'Перезапуск…',
    restartFailed: 'Не удалось перезапустить фоновую службу',
    reasonExe: 'Другой файл программы',
    reasonCommit: 'Другая сборка',
    reasonPlugins: 'Нет встроенных плагинов',
    restartNote:
      'Этот процесс завершится. Если его запустило ваше задание launchd/systemd или скрипт, они могут запустить его снова.',
  },
  updateBanner: {
    updateAvailable: 'Доступно обновление',
    pressToApply: 'Нажмите, чтобы применить обновление.',
    whatsNew: 'Что нового',
    seeLatest: 'Последние обновления и улучшения',
    nativeUpdateAvailable: 'Доступно обновление приложения',
    tapToUpdateAppStore: 'Нажмите, чтобы обновить в App Store.',
    tapToUpdatePlayStore: 'Нажмите, чтобы обновить в Play Store.',
    desktopUpdateAvailable: 'Доступно обновление для компьютера',
    // A missing or empty version selects the general sentence, which avoids printing `undefined`
    // or a gap. With `2.4.0` the result is `Версия 2.4.0 готова к установке`.
    desktopUpdateSubtitle: ({ version }) =>
      version ? `Версия ${version} готова к установке` : 'Новая версия для компьютера готова к установке',
    downloadingGeneric: 'Загрузка обновления…',
    // Only the percent sign is added, with no scaling or rounding. The caller must pass a value
    // from 0 to 100 already rounded for display: 42 gives `42%`, but 0.42 would give `0.42%`.
    downloading: ({ progress }) => `Загрузка... ${progress}%`,
    readyToRestart: 'Загружено. Перезапустите, чтобы завершить установку.',
    confirmUpdate: 'Установить',
    restartNow: 'Перезапустить сейчас',
    forceNativeTitle: 'Требуется обновление',
    // The version is a minimum, not a target: `3.1.0` asks for 3.1.0 or newer. Without one, the
    // text still says that this version is no longer supported and only drops the number.
    forceNativeBody: ({ version }) =>
      version
        ? `Эта версия больше не поддерживается. Чтобы продолжить, установите версию ${version} или новее.`
        : 'Эта версия больше не поддерживается. Обновите приложение, чтобы продолжить.',
    forceNativeAction: 'Обновить сейчас',
    forceOtaTitle: 'Готово важное обновление',
    forceOtaBody: 'Загружено важное обновление. Перезапустите, чтобы применить его и продолжить.',
    forceOtaAction: 'Перезапустить сейчас',
    forceOtaDownloading: 'Загрузка важного обновления…',
    forceRetry: 'Повторить',
    desktopInstallBlockedTitle: `Переместите ${PRODUCT_NAME} в папку «Программы», чтобы получать обновления`,
    desktopInstallBlockedBody: `${PRODUCT_NAME} запущен из места, где не может обновляться. Закройте ${PRODUCT_NAME}, перетащите его в папку «Программы» и откройте оттуда.`,
    desktopInstallDetails: 'Подробности',
    desktopInstallReasonMountedVolume: 'Запущен прямо с подключённого образа диска (DMG)',
    desktopInstallReasonAppTranslocation:
      'Запущен из временного места, назначенного macOS (App Translocation)',
    desktopInstallReasonReadOnlyVolume: 'Запущен с тома, доступного только для чтения',
    desktopInstallReasonExternalVolume: 'Запущен с внешнего диска',
    desktopInstallReasonNotWritable: `Папка с ${PRODUCT_NAME} недоступна для записи`,
    desktopRemoteUpgradeBlocked: `Удалённое обновление невозможно. На том компьютере переместите ${PRODUCT_NAME} в папку «Программы» и откройте снова.`,
    desktopUpdateNotApplied: 'Обновление не применено',
    // `expected` is the version the update aimed for and `actual` the one found running after the
    // restart. With 1.5.0 and 1.4.2 the text says that 1.5.0 was attempted but 1.4.2 remained, so
    // swapping them would reverse the meaning.
    desktopUpdateNotAppliedBody: ({ expected, actual }) =>
      `Пытались обновить до ${expected}, но после перезапуска осталась ${actual}.`,
    // The reason is added as given, so its language and closing punctuation are up to the caller.
    desktopUpdateNotAppliedReason: ({ reason }) => `Причина: ${reason}`,
    desktopUpdateRetry: 'Повторить',
  },
  changelog: {
    // Unlike the update texts above, this one has no wording for a missing version, so the caller
    // needs a real value.
    version: ({ version }) => `Версия ${version}`,
    noEntriesAvailable: 'Записей об изменениях пока нет',
  },
  commandPalette: {
    placeholder: 'Введите команду или запрос...',
    newSession: 'Новый сеанс',
    newSessionHint: 'Начать новый сеанс чата',
    sessions: 'Сеансы',
    allSessions: 'Все сеансы',
    allSessionsHint: 'Просмотр истории чатов',
    settingsHint: 'Настроить приложение под себя',
    navigation: 'Навигация',
    accountHint: 'Управление аккаунтом',
    connectDevice: 'Подключить устройство',
    connectDeviceHint: 'Подключить новое устройство через веб',
    switchSession: 'Перейти к сеансу',
    recentSessions: 'Недавние сеансы',
    signOutHint: 'Выйти из аккаунта',
    system: 'Система',
    developerMenu: 'Меню разработчика',
    developerHint: 'Инструменты разработчика',
    developer: 'Разработчик',
    // The whole `id` is shown; a caller wanting a short label must cut it first. For example,
    // `a1b2` gives `Сеанс a1b2`.
    sessionName: ({ id }) => `Сеанс ${id}`,
    general: 'Общее',
    results: 'Результаты',
  },
  shortcuts: {
    screenTitle: 'Сочетания клавиш',
    entrySubtitle: 'Просмотр и настройка сочетаний клавиш',
    footer: 'Некоторые сочетания можно включать и выключать. В Windows и Linux вместо ⌘ показан Ctrl.',
    unavailableTitle: 'На этом устройстве нет сочетаний клавиш',
    unavailableFooter: 'Сочетания клавиш доступны в веб-версии и настольном приложении.',
    categories: { composer: 'Поле ввода', session: 'Диалог', navigation: 'Навигация' },
    items: {
      enterToSend: {
        title: 'Отправить сообщение',
        description:
          'Отправка клавишей Enter. Если выключено, Enter начинает новую строку, а отправляет ⌘+Enter.',
      },
      steerSend: {
        title: 'Вмешаться в текущий ответ',
        description:
          'Сначала отправляется текст из поля ввода. Если оно пусто, сообщения отправляются по порядку очереди.',
      },
      cyclePermissionMode: {
        title: 'Сменить режим разрешений',
        description:
          'Переключение режимов разрешений (по умолчанию, планирование, принимать правки…), не покидая поле ввода.',
      },
      abortTurn: { title: 'Остановить агента', description: 'Прервать текущий ответ.' },
      commandPalette: { title: 'Палитра команд', description: 'Открыть палитру быстрых команд.' },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }) => `Аккаунт: ${name}` },
  review: {
    enjoyingApp: 'Вам нравится приложение?',
    feedbackPrompt: 'Мы будем рады вашему отзыву!',
    yesILoveIt: 'Да, очень нравится!',
    notReally: 'Не очень',
  },
  demo: {
    banner: 'Демо-режим. Войдите, чтобы открыть все функции.',
    subtitle: 'Демо ИИ-ассистента',
    emptyDescription: 'Отправьте сообщение, чтобы увидеть, как работает Norvo.',
    inputPlaceholder: 'Спросите меня о чём угодно...',
    modeLabel: 'Демо',
  },
};
