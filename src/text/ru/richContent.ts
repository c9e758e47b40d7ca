/*
 * Supplies the Russian wording for interactive widgets, for confirming an action on the user's
 * computer, for code copying and diagram errors, and for image viewing. Fixed texts are plain
 * strings, while a text that needs a run-time value is a function that takes one object and
 * returns the finished phrase. The English table is imported as a type only, so it guides type
 * checking here and adds no import at run time.
 */
import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

/**
 * The annotation also gives the destructured parameters below their types, since they declare none
 * themselves.
 */
export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: 'Интерактивный виджет',
    generating: 'Создание…',
    unfinished: 'Остановлено до завершения',
    tapToRun: 'Нажмите, чтобы запустить',
    rerun: 'Запустить снова',
    // `message` follows the Russian prefix untranslated, so `x is not defined` gives `Ошибка
    // скрипта: x is not defined`.
    scriptError: ({ message }) => `Ошибка скрипта: ${message}`,
    confirmTitle: 'Отправить это агенту?',
    confirmSend: 'Отправить',
    confirmCancel: 'Отмена',
    openAddress: 'Открыть этот адрес?',
    // «с» calls for the genitive here, which works because a host name is not declined.
    loadImage: ({ host }) => `Загрузить изображение с ${host}`,
    copyAsPrompt: 'Копировать как промпт',
    copied: 'Скопировано — вставьте в разговор',
    copyFailed: 'Не удалось скопировать',
    noMachineCalls: 'Использовать ваш компьютер может только то, что агент показывает в разговоре.',
    noOriginSession:
      'У этого файла здесь нет исходного разговора, поэтому результаты можно только скопировать.',
    leftPage: 'Страница попыталась открыть другой адрес и была закрыта.',
    stoppedPage: 'Страница перегружала приложение и была остановлена.',
    pageTookKeyboard: 'Страница постоянно перехватывала клавиатуру и была остановлена.',
    rejected: {
      'no-gesture': 'Пропущено: страница попыталась отправить данные без нажатия.',
      'rate-limited': 'Пропущено: слишком частая отправка (не чаще раза в секунду).',
      'budget-exhausted': 'Этот виджет исчерпал свой лимит отправок.',
      'invalid-payload': 'Пропущено: страница отправила недопустимые или слишком большие данные.',
    },
    submittedTitle: 'Отправлено',
    submittedFromWidget: 'Из виджета в предыдущем ответе',
    // The path is shown whole: `docs/a.html` gives `Из docs/a.html`.
    submittedFromFile: ({ path }) => `Из ${path}`,
  },
  machineCall: {
    title: 'Выполнить это на вашем компьютере?',
    fromOutside: 'Этого требует ссылка извне приложения.',
    computer: 'Компьютер',
    action: 'Действие',
    againForTool:
      'Если больше не спрашивать, этот диалог сможет использовать инструмент с любыми значениями до закрытия приложения.',
    againForCall:
      'Если больше не спрашивать, это относится только к этим значениям и действует до закрытия приложения.',
  },
  markdown: {
    codeCopied: 'Код скопирован в буфер обмена',
    copyFailed: 'Не удалось скопировать код',
    mermaidRenderFailed: 'Не удалось построить диаграмму mermaid',
  },
  images: {
    expired: 'Срок действия изображения истёк',
    zoomHint: 'Прокрутка — масштаб · двойной щелчок — 3×',
  },
};
