import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: 'РЕЖИМ РАЗРЕШЕНИЙ',
      default: 'По умолчанию',
      auto: 'Авто',
      acceptEdits: 'Принимать правки',
      plan: 'Режим планирования',
      dontAsk: 'Не спрашивать',
      bypassPermissions: 'YOLO режим',
      badgeAcceptAllEdits: 'Принимать все правки',
      badgeBypassAllPermissions: 'Без запроса разрешений',
      badgePlanMode: 'Режим планирования',
    },
    permissionModeHint: {
      default: 'Спрашивает, прежде чем менять файлы и выполнять команды',
      acceptEdits: 'Меняет файлы без вопросов, но спрашивает перед командами',
      plan: 'Только читает и планирует, ничего не меняет',
      bypassPermissions: 'Меняет файлы и выполняет команды без вопросов',
    },
    sandboxPolicy: {
      title: 'ПЕСОЧНИЦА',
      workspaceWrite: 'Только рабочее пространство',
      unrestricted: 'Полный доступ',
      badgeUnrestricted: 'Полный доступ',
    },
    suggestion: { fileLabel: 'ФАЙЛ', folderLabel: 'ПАПКА' },
    noMachinesAvailable: 'Нет машин',
  },
  agent: {
    title: 'Агенты',
    detailTitle: 'Сведения об агенте',
    modalDescription: 'Агенты, доступные для dispatch_task. Укажите нужного в параметре agent_type.',
    emptyDescription:
      'Создайте агента, чтобы задать многоразовую конфигурацию ИИ со своими инструкциями, инструментами и моделями.',
    sourceBuiltin: 'Встроенные',
    sourceGlobal: 'Глобальные',
    sourceWorkspace: 'Рабочее пространство',
  },
};
