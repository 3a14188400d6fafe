import { type QueryKey, useMutation } from '@tanstack/react-query';
import { RefusedError } from '../errors';
import { queryClient } from './queryClient';

/**
 * A change on the server, after which the named keys are fetched again. Also after a refusal: its
 * usual reason is that somebody else was faster, and the next attempt needs their version.
 */
export const useChange = <Variables, Result>(
  change: (variables: Variables) => Promise<Result>,
  staleKeys: (variables: Variables) => readonly QueryKey[],
) =>
  useMutation({
    mutationFn: (variables: Variables) => change(variables),
    onSettled(_result, error, variables) {
      if (error && !(error instanceof RefusedError)) return;
      for (const queryKey of staleKeys(variables)) void queryClient.invalidateQueries({ queryKey });
    },
  });
