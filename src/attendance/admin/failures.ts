/** The administration words its failures itself: the back end's texts aren't written for people. */
import { useEffect } from 'react';
import { showAlert } from '../../platform/dialogs/alert';
import { useAction } from '../../ui';

export const tell = (text: string) => showAlert('提示', text);

export const useAdminAction = <Args extends unknown[]>(
  change: (...args: Args) => Promise<unknown>,
  failure: string,
  onDone?: () => void,
) => useAction(change, { failure, onFailure: () => tell(failure), onDone });

/** Once for each failure of a query. */
export function useLoadFailure({ error }: { error: unknown }, failure: string): void {
  useEffect(() => {
    if (error) tell(failure);
  }, [error, failure]);
}
