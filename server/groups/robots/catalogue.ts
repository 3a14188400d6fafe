/** The application bots that every company can put into its groups. */
export const APPLICATION_BOTS = [
  {
    appId: 'standup',
    botUsername: 'appbot_standup',
    displayName: '站会助手',
    description: '给出站会的发言提纲：昨天做了什么、今天做什么、有什么阻碍。',
    greeting: '大家好，我是站会助手。站会请按三点发言：昨天做了什么、今天做什么、有什么阻碍。',
  },
  {
    appId: 'release',
    botUsername: 'appbot_release',
    displayName: '发布助手',
    description: '给出上线前的检查清单，避免遗漏回归测试和回滚方案。',
    greeting:
      '大家好，我是发布助手。上线前请确认：回归测试已通过、更新说明已写好、回滚方案已就绪。',
  },
] as const;
