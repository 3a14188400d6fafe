import { useEffect, useRef, useState } from 'react';
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { authSessionManager } from '../../auth/sessionManager';
import { keepAwake } from '../../platform/screen/keepAwake';
import { MigrationCoordinator } from '../coordinator';
import {
  type MigrationOverview,
  type MigrationProgress,
  type MigrationResult,
  textOf,
} from '../reports';
import type { MigrationError } from '../wire/packets';

interface Attempt {
  role?: 'source' | 'target';
  phase: MigrationProgress['phase'] | 'waiting' | 'error';
  qrContent?: string;
  overview?: MigrationOverview;
  progress?: MigrationProgress;
  stats?: MigrationResult;
  error?: MigrationError;
}

const NONE: Attempt = { phase: 'waiting' };

/** The attempt that the screen shows. It ends with the screen, and with the account. */
export function useMigration() {
  const accountId = useAuthStore(ownUserId);
  const [attempt, setAttempt] = useState(NONE);
  const [includeFiles, setIncludeFiles] = useState(false);
  const current = useRef<MigrationCoordinator>(undefined);

  useEffect(() => {
    if (!accountId) return;
    return () => {
      void current.current?.cancel();
      current.current = undefined;
    };
  }, [accountId]);

  // A phone that locks itself stops answering.
  const isRunning = !!attempt.role && attempt.phase !== 'complete' && attempt.phase !== 'error';
  useEffect(() => (isRunning ? keepAwake('migration') : undefined), [isRunning]);

  function cancel(): void {
    void current.current?.cancel();
    current.current = undefined;
    setAttempt(NONE);
  }

  function begin(first: Attempt) {
    cancel();
    setAttempt(first);
    const show = (change: Partial<Attempt>) => {
      if (current.current === coordinator) setAttempt(shown => ({ ...shown, ...change }));
    };
    const onError = (code: string, message: string) =>
      show({ error: { code, message }, phase: 'error' });
    const coordinator = new MigrationCoordinator(accountId, {
      onProgress: progress => show({ progress, phase: progress.phase }),
      onHandshakeReceived: overview => show({ overview }),
      onComplete: stats => show({ stats, phase: 'complete' }),
      onError,
    });
    current.current = coordinator;
    return { coordinator, show, onError };
  }

  async function startAsSource(): Promise<void> {
    if (!accountId) return;
    const { coordinator, show, onError } = begin({ role: 'source', phase: 'waiting' });
    try {
      const { qrContent } = await coordinator.startAsSource(async () => ({
        userId: accountId,
        token: await authSessionManager.getValidAccessToken(),
      }));
      show({ qrContent, phase: 'connecting' });
    } catch (error) {
      onError('START_FAILED', textOf(error));
    }
  }

  function startAsTarget(qrText: string): void {
    // The camera reports a code many times before the next drawing.
    if (!accountId || current.current) return;
    const { coordinator, onError } = begin({ role: 'target', phase: 'connecting' });
    try {
      coordinator.startAsTarget(qrText);
    } catch (error) {
      onError('CONNECT_FAILED', textOf(error));
    }
  }

  const confirmImport = () => current.current?.confirmImport(includeFiles);
  return {
    ...attempt,
    includeFiles,
    setIncludeFiles,
    startAsSource,
    startAsTarget,
    confirmImport,
    cancel,
  };
}

export type Migration = ReturnType<typeof useMigration>;
