import { dropFromPages } from '../../core/query/dropFromList';
import { pagedQuery } from '../../core/query/pagedQuery';
import { queryClient } from '../../core/query/queryClient';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { SensitiveWord, SensitiveWordAction } from '../../im/organizations/records';
import { FOR_ONE_VISIT } from '../queries';

export const WORD_ACTIONS: { value: SensitiveWordAction; label: string }[] = [
  { value: 'LOG', label: '仅记录' },
  { value: 'WARN', label: '警告发送者' },
  { value: 'BLOCK', label: '阻止发送' },
];

export const wordsQuery = (organizationId: string) => ({
  ...pagedQuery(['enterprise', 'words', organizationId], ({ pageNo, pageSize }) =>
    enterpriseApi.listSensitiveWords(organizationId, pageNo, pageSize),
  ),
  ...FOR_ONE_VISIT,
});

export async function addWord(organizationId: string, word: string, action: SensitiveWordAction) {
  await enterpriseApi.addSensitiveWord(organizationId, word, action);
  // The old list goes at once: should the new one not come, it must not look as if nothing was done.
  void queryClient.resetQueries({ queryKey: wordsQuery(organizationId).queryKey });
}

/** Whoever tidies up a long list stays where they are in it. */
export async function deleteWord(organizationId: string, id: string) {
  await enterpriseApi.deleteSensitiveWord(organizationId, id);
  const { queryKey } = wordsQuery(organizationId);
  dropFromPages<SensitiveWord>(queryKey, word => word.id === id);
  void queryClient.invalidateQueries({ queryKey });
}
