import { useState } from 'react';
import { CloudApiError } from '../../../auth/http/http';
import { queryClient } from '../../../core/query/queryClient';
import { showToast, useAction } from '../../../ui';
import { groupSquareApi } from '../groupSquareApi';
import { groupSquareKeys } from '../queries';
import { isTooShortToMask, JoinMode, ListingStatus, type SquareGroupSettings } from '../records';
import { type Form, formOf, offerOf } from './form';

const SENSITIVE_WORDS = '000132';

/** The form is filled at first and after each saving; no other reload of the settings touches it. */
export function useListing(groupId: string, settings: SquareGroupSettings) {
  const [form, setForm] = useState(() => formOf(settings));
  const [isListed, setIsListed] = useState(settings.status === ListingStatus.listed);
  const [error, setError] = useState<string>();
  const offer = offerOf(groupId, form);
  const isQuiz = form.joinMode === JoinMode.quiz;
  const nameMistake =
    isQuiz && isTooShortToMask(settings.groupName) && '答题入群的群名称至少 4 个字';
  const mistake = nameMistake || (isQuiz && offer.questions.length === 0 && '请至少添加一道题目');

  async function change(isWanted: boolean): Promise<void> {
    await (isWanted ? groupSquareApi.open(offer) : groupSquareApi.close({ groupId }));
    setIsListed(isWanted);
    showToast(isWanted ? '已开放到广场' : '已从广场下架');
    await refill();
  }
  const onFailure = (sentence: string, failure: unknown) =>
    setError(hasSensitiveWords(failure) ? '内容包含敏感词，请修改后重试' : sentence);
  const opening = useAction(() => change(true), {
    failure: '保存失败，请稍后重试',
    onFailure,
  });
  const closing = useAction(() => change(false), {
    failure: '下架失败，请稍后重试',
    onFailure,
  });
  const isBusy = opening.isBusy || closing.isBusy;

  function list(isWanted: boolean): void {
    if (isWanted && mistake) {
      showToast(mistake);
    } else if (!isBusy) {
      setError(undefined);
      void (isWanted ? opening : closing).run();
    }
  }

  async function refill(): Promise<void> {
    await queryClient.invalidateQueries({ queryKey: groupSquareKeys.all });
    const reloaded = queryClient.getQueryState<SquareGroupSettings>(groupSquareKeys.mine(groupId));
    // After a failed reload the cache still holds what was there before the saving.
    if (!reloaded?.data || reloaded.error) return;
    setIsListed(reloaded.data.status === ListingStatus.listed);
    const stored = formOf(reloaded.data);
    // What has been written since is newer.
    setForm(current => (current === form ? stored : current));
  }

  const edit = (changes: Partial<Form>) => setForm({ ...form, ...changes });
  return { form, edit, list, isListed, isBusy, error, nameMistake };
}

const hasSensitiveWords = (error: unknown) =>
  error instanceof CloudApiError && error.code === SENSITIVE_WORDS;
