/** Models, their profiles and what they cost. */
import type { TextParams } from '../textTable';

export const models = {
  modelCatalog: {
    declaredModelMissing: {
      title: 'This deployment does not declare that model',
      field: ({ field }: TextParams<'field'>) => `Missing declaration: ${field}`,
      body: ({ edition, field }: TextParams<'edition' | 'field'>) =>
        `The served model catalog of edition '${edition}' declares no ${field}. The models below are shown exactly as served — no other model is substituted for the missing one. Declare it in the catalog (model.isCompressModel / model.isDefault) or set client.defaultModelId in editions/${edition}/manifest.json.`,
    },
  },
  profiles: {
    temperature: 'Temperature',
    defaultModelInvalid: {
      retired: ({ name }: TextParams<'name'>) =>
        `The default model "${name}" is no longer available. Choose another model.`,
      autoRetired: ({ name }: TextParams<'name'>) =>
        `Automatic model choice is no longer available. Choose a model (the previous default was "${name}").`,
      catalogUnavailable: ({ name }: TextParams<'name'>) =>
        `The default model "${name}" could not be checked because the model list is not available right now. Your choice is kept.`,
      notSignedIn: ({ name }: TextParams<'name'>) =>
        `The default model "${name}" needs a signed-in account. Sign in, or choose another model.`,
      missingCredential: ({ name }: TextParams<'name'>) =>
        `The default model "${name}" has no API key. Add the key, or choose another model.`,
    },
  },
  usage: {
    today: 'Today',
    last7Days: 'Last 7 days',
    last30Days: 'Last 30 days',
    totalOutput: 'Output tokens',
    byProfile: 'By profile',
  },
  searchProvider: {
    operationFailed: 'Operation failed',
    title: 'Search provider',
    notReady: 'Not ready',
    inUse: ' · In use',
    ready: 'Ready',
    signInRequired: 'Sign in to Norvo',
    keyRequired: 'Configure a key',
    unsupported: ' · Unsupported in this version',
    use: 'Use this provider',
    switched: 'Provider switched',
    replaceKey: 'Key saved (type to replace)',
    enterKey: 'Enter your own API key',
    saveKey: 'Save key securely',
    keySaved: 'Key saved securely',
    removeKey: 'Remove key binding',
    keyRemoved: 'Binding removed',
    autoSelect: 'Auto-select (prefer your own key)',
    autoRestored: 'Automatic selection restored',
    test: 'Test current search',
    testPassed: 'Search connectivity test passed',
    disable: 'Disable search tool',
    disabled: 'Search tool disabled',
    selectionHint: ({ selected, effective }: TextParams<'selected' | 'effective'>) =>
      `Selected: ${selected} · In use: ${effective}. Your own key connects directly to the provider, which bills you. Saving a key does not change your explicit selection.`,
  },
  quota: {
    glmCodingPlan: 'GLM Coding Plan',
    kimiCode: 'Kimi Code',
    minimaxTokenPlan: 'MiniMax Token Plan',
    tenantConsoleLink: 'Usage and members of your team, on the web',
    fiveHour: '5-hour window',
    weekly: 'Weekly, all models',
    weeklyOpus: 'Weekly, Opus',
    weeklySonnet: 'Weekly, Sonnet',
    weeklyOauthApps: 'Weekly, OAuth apps',
    monthly: 'Monthly',
    mcpMonthly: 'Monthly, MCP tools',
    overage: 'Beyond the plan',
    remainingPercent: ({ value }: TextParams<'value'>) => `${value}% left`,
    remainingAmount: ({ amount }: TextParams<'amount'>) => `${amount} left`,
    staleSuffix: ' (out of date)',
    resetsInMinutes: ({ count }: TextParams<'count'>) => `resets in ${count} min`,
    resetsInHours: ({ count }: TextParams<'count'>) => `resets in ${count} h`,
    resetsInDays: ({ count }: TextParams<'count'>) => `resets in ${count} d`,
    teamWeeklyRemaining: ({ value }: TextParams<'value'>) => `Team · ${value}% left this week`,
    teamRemaining: ({ value }: TextParams<'value'>) => `Team · ${value}% left`,
    tenantExhaustedAt: ({ time }: TextParams<'time'>) => `Used up · back around ${time}`,
    tenantExhausted: 'Used up',
    providedBy: ({ name }: TextParams<'name'>) => `Provided by ${name}`,
    providerNoQuotaApi: 'This provider does not say what is left of its quota.',
    fetching: 'Loading the quota…',
    noData: 'No quota data',
    readFailed: ({ reason }: TextParams<'reason'>) => `Could not read the quota: ${reason}`,
    snapshotUnreachable: 'Could not reach this computer to read the quota.',
    retry: 'Try again',
    balanceRemaining: ({ amount }: TextParams<'amount'>) => `${amount} left`,
    managedBalanceShort: 'Norvo balance',
    balanceFetching: 'Loading the balance…',
    noBalance: 'No balance data',
    balanceReadFailed: ({ reason }: TextParams<'reason'>) => `Could not read the balance: ${reason}`,
  },
  balance: {
    signInToView: 'Sign in to view balance',
    loading: 'Loading balance…',
    loadFailedRetry: 'Failed to load balance; tap to retry',
    amount: ({ amount }: TextParams<'amount'>) => `Balance ¥${amount}`,
  },
};
