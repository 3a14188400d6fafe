/** The three chat policies: how each is read and stored, and what it starts from while none is. */
import { enterpriseApi } from '../../im/organizations/enterpriseApi';

export interface PolicyKind<Policy> {
  name: string;
  load(organizationId: string): Promise<Policy>;
  save(organizationId: string, policy: Policy): Promise<unknown>;
}

const kind = <Policy>(given: PolicyKind<Policy>) => given;

export const retentionPolicy = kind({
  name: 'retention',
  load: async (id: string) => (await enterpriseApi.getChatRetention(id)) ?? { retentionDays: 0 },
  save: (id, { retentionDays }) => enterpriseApi.updateChatRetention(id, retentionDays),
});

/** What isn't shown goes back as it came. */
export const messagePolicy = kind({
  name: 'messages',
  async load(id: string) {
    const stored = await enterpriseApi.getMessageSettings(id);
    return {
      ...(stored ?? { allowedFileTypes: null, autoForwardEnabled: false, autoForwardRules: null }),
      recallTimeoutMinutes: stored?.recallTimeoutMinutes ?? 2,
      maxFileSizeMb: stored?.maxFileSizeMb ?? 100,
    };
  },
  save: (id, policy) => enterpriseApi.updateMessageSettings(id, policy),
});

export const groupChatPolicy = kind({
  name: 'groups',
  async load(id: string) {
    const stored = await enterpriseApi.getGroupSettings(id);
    return {
      whoCanCreate: stored?.whoCanCreate ?? 'ALL',
      maxMembers: stored?.maxMembers ?? 200,
      allowExternal: stored?.allowExternal ?? false,
      joinConfirmation: stored?.joinConfirmation ?? false,
    };
  },
  save: (id, policy) => enterpriseApi.updateGroupSettings(id, policy),
});
