/**
 * Sends error-level log lines and errors that nobody caught to the server: masked, cut short, each
 * once a minute at most. It disturbs nothing: the line is still written, the previous handler still
 * runs, and its own failures are silent.
 */
import { watchForSilence } from '../../platform/network/silence';
import { device } from '../../platform/system/device';
import { uncaughtErrors } from '../../platform/system/uncaughtErrors';
import type { ErrorHandler } from '../../platform/system/uncaughtErrors.types';
import { getCurrentConfig } from '../config';
import { StorageUtils } from '../device/keyValue';
import { hasPrivacyConsent } from '../device/privacyConsent';
import { getCurrentRouteSnapshot } from '../navigation/navigation';
import type { Fields } from '../read';
import { sanitizeText } from './sanitize';

const MESSAGE_LENGTH = 1024;
const STACK_LENGTH = 4000;
const EXTRA_LENGTH = 500;
const PERIOD = 60_000;
const REPORTS_PER_PERIOD = 20;
const TIMEOUT = 30_000;

/** Any other field of an extra may hold what a person wrote. */
const REPORTED_EXTRA = [
  'component',
  'componentName',
  'componentStack',
  'routeName',
  'appState',
  'isFatal',
  'source',
  'reason',
  'code',
  'name',
  'kind',
  'type',
  'filename',
  'lineno',
  'colno',
];

export interface ClientErrorReport {
  app: 'mobile';
  process: string;
  platform: string;
  appVersion: string;
  osVersion: string;
  deviceId: string;
  userId: string;
  level: 'error' | 'fatal';
  message: string;
  stack?: string;
  route: string;
  context: string;
  extra?: Fields;
  ts: number;
}

type CapturedError = Pick<ClientErrorReport, 'message' | 'stack' | 'level' | 'context' | 'extra'>;

interface Options {
  /** Empty while nobody is signed in. */
  userId(): string;
  send?(report: ClientErrorReport): Promise<void>;
  now?(): number;
}

interface ErrorReporter {
  /** Reports an error that neither the log nor the handler sees. Never rejects. */
  capture(error: CapturedError): Promise<void>;
  /** Resolves when every report begun so far is sent or dropped. */
  whenIdle(): Promise<void>;
  /** Gives the log and the uncaught errors back to whoever had them. */
  uninstall(): void;
}

let installed: ErrorReporter | null = null;

/** Once per process: a second call gives the first one's reporter. */
export function installErrorReporter(options: Options): ErrorReporter {
  installed ??= install(options);
  return installed;
}

function install({ userId, send = sendReport, now = Date.now }: Options): ErrorReporter {
  const mayReport = reportLimit();
  let isBusy = false;
  let idle: Promise<unknown> = Promise.resolve();

  const capture = async (error: CapturedError) => {
    // Errors of the reporter's own steps come back here: dropped, or they would never end.
    if (isBusy) return;
    isBusy = true;
    try {
      // A report names the device.
      if (!(await hasPrivacyConsent())) return;
      const ts = now();
      const message = masked(error.message, MESSAGE_LENGTH);
      if (!mayReport(`${error.context}:${message}`, ts)) return;
      await send({
        app: 'mobile',
        process: 'app',
        platform: device.os,
        appVersion: device.appVersion(),
        osVersion: device.osVersion(),
        deviceId: await deviceId(),
        userId: userId(),
        level: error.level,
        message,
        ...(error.stack && { stack: masked(error.stack, STACK_LENGTH) }),
        route: getCurrentRouteSnapshot()?.name ?? '',
        context: error.context || 'unknown',
        ...reportedExtra(error.extra),
        ts,
      });
    } catch {
      // A lost report is lost.
    } finally {
      isBusy = false;
    }
  };
  const start = (error: CapturedError) => {
    idle = Promise.all([idle, capture(error)]);
  };

  const writeLine = console.error;
  console.error = (...parts: unknown[]) => {
    const stack = parts.find(part => part instanceof Error && part.stack);
    start({
      message: parts.map(textOf).join(' '),
      stack: stack instanceof Error ? stack.stack : undefined,
      level: 'error',
      context: 'console.error',
    });
    writeLine.apply(console, parts);
  };

  const previous: ErrorHandler = uncaughtErrors.getHandler() ?? (() => {});
  uncaughtErrors.setHandler((error, isFatal) => {
    start({
      message: textOf(error),
      stack: error instanceof Error ? error.stack : undefined,
      level: isFatal ? 'fatal' : 'error',
      context: 'globalHandler',
    });
    previous(error, isFatal);
  });

  const reporter: ErrorReporter = {
    capture,
    whenIdle: async () => {
      await idle;
    },
    uninstall() {
      if (installed !== reporter) return;
      console.error = writeLine;
      uncaughtErrors.setHandler(previous);
      installed = null;
    },
  };
  return reporter;
}

/** Says whether an error may be reported now: none twice within the period, and only so many in all. */
function reportLimit() {
  const seen = new Map<string, number>();
  let period = { start: 0, count: 0 };
  return (key: string, ts: number): boolean => {
    for (const [known, at] of seen) if (ts - at >= PERIOD) seen.delete(known);
    if (seen.has(key)) return false;
    seen.set(key, ts);
    if (ts - period.start >= PERIOD) period = { start: ts, count: 0 };
    if (period.count >= REPORTS_PER_PERIOD) return false;
    period.count += 1;
    return true;
  };
}

const masked = (text: string, length: number) => sanitizeText(text).slice(0, length);

function reportedExtra(extra: Fields = {}): Pick<ClientErrorReport, 'extra'> {
  const kept = REPORTED_EXTRA.flatMap((name): [string, unknown][] => {
    const value = extra[name];
    if (typeof value === 'string') return [[name, masked(value, EXTRA_LENGTH)]];
    return typeof value === 'number' || typeof value === 'boolean' ? [[name, value]] : [];
  });
  return kept.length > 0 ? { extra: Object.fromEntries(kept) } : {};
}

function textOf(value: unknown): string {
  if (value instanceof Error) return value.message || value.name || 'Error';
  if (typeof value !== 'object' || value === null) return String(value);
  try {
    return JSON.stringify(value);
  } catch {
    return Object.prototype.toString.call(value);
  }
}

const deviceId = async () =>
  (await StorageUtils.getString('deviceId')) || (await device.uniqueId().catch(() => ''));

/** Straight to the server: it has to work when the session or the REST client is what fails. */
async function sendReport(report: ClientErrorReport): Promise<void> {
  // Android waits for an answer without end, and the next report waits for this one.
  const watch = watchForSilence(TIMEOUT);
  await fetch(`${getCurrentConfig().apiUrl}/client-log`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(report),
    signal: watch.signal,
  }).finally(watch.stop);
}
