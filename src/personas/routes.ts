import { type Routes, texts } from '../core/navigation/routes';

interface Params {
  PersonaList: undefined;
  PersonaCreate: undefined;
  PersonaCustomForm: undefined;
  PersonaNovelImport: undefined;
  PersonaEdit: { personaId: string };
  UserPersonaEdit: undefined;
  AssistantForm: { personaId?: string } | undefined;
  AssistantTaskList: { personaId?: string } | undefined;
  AssistantTaskDetail: { taskId: string };
  AssistantMemory: { personaId: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const personasRoutes: Routes<keyof Params> = {
  PersonaList: {
    title: '虚拟人格管理',
    load: async () => (await import('./PersonaListScreen')).PersonaListScreen,
  },
  PersonaCreate: {
    title: '创建虚拟人格',
    load: async () => (await import('./PersonaCreateScreen')).PersonaCreateScreen,
  },
  PersonaCustomForm: {
    title: '自定义创建',
    load: async () => (await import('./character/PersonaFormScreens')).PersonaCustomFormScreen,
  },
  PersonaNovelImport: {
    title: '小说导入',
    load: async () => (await import('./PersonaNovelImportScreen')).PersonaNovelImportScreen,
  },
  PersonaEdit: {
    title: '编辑虚拟人格',
    read: texts(['personaId']),
    load: async () => (await import('./character/PersonaFormScreens')).PersonaEditScreen,
  },
  UserPersonaEdit: {
    title: '个人信息',
    load: async () => (await import('./character/UserPersonaScreen')).UserPersonaScreen,
  },
  AssistantForm: {
    title: ({ personaId }) => (personaId ? '编辑 AI 助手' : '创建 AI 助手'),
    read: texts([], ['personaId']),
    load: async () => (await import('./assistants/AssistantFormScreen')).AssistantFormScreen,
  },
  AssistantTaskList: {
    title: 'AI 任务',
    read: texts([], ['personaId']),
    load: async () =>
      (await import('./assistants/AssistantTaskListScreen')).AssistantTaskListScreen,
  },
  AssistantTaskDetail: {
    title: '任务详情',
    read: texts(['taskId']),
    load: async () =>
      (await import('./assistants/AssistantTaskDetailScreen')).AssistantTaskDetailScreen,
  },
  AssistantMemory: {
    title: '助手记忆',
    read: texts(['personaId']),
    load: async () => (await import('./assistants/AssistantMemoryScreen')).AssistantMemoryScreen,
  },
};
