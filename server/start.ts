/**
 * The service as `npm start` runs it: fixed ports, the web app, and a file that keeps everything.
 *
 *   --port 8085 --port 8086   an address for each phone
 *   --im-port 8903
 *   --host 127.0.0.1          0.0.0.0 lets the app on real phones in the same network use it
 *   --env test                "dev" and "test" show the developer tools in the Mine tab
 *   --data .data/service.sqlite
 */
import { mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
import { parseArgs } from 'node:util';
import { asOneOf } from '../src/core/read';
import { type Service, type ServiceOptions, startService } from './service';

/** Rejects with what to do, in words for the person at the terminal. */
export async function start(
  args: readonly string[],
  options: ServiceOptions = {},
): Promise<Service> {
  const { values } = parseArgs({
    args: [...args],
    options: {
      port: { type: 'string', multiple: true, default: ['8085', '8086'] },
      'im-port': { type: 'string', default: '8903' },
      host: { type: 'string', default: '127.0.0.1' },
      env: { type: 'string', default: 'prod' },
      data: { type: 'string', default: '.data/service.sqlite' },
    },
  });
  mkdirSync(dirname(values.data), { recursive: true });
  try {
    return await startService({
      databaseFile: values.data,
      httpPorts: values.port.map(Number),
      imPort: Number(values['im-port']),
      host: values.host,
      webRoot: 'dist',
      seed: 'people and conversations',
      log: console.log,
      settings: { env: asOneOf(values.env, ['dev', 'test', 'prod']) ?? 'prod' },
      ...options,
    });
  } catch (error) {
    throw explained(error, values.data, args);
  }
}

/** Of SQLite: the file is locked, or can't be read. */
const BUSY = 5;
const DAMAGED = [11, 26];
const OTHER_PORTS = 'npm start -- --port 9085 --port 9086 --im-port 9903';

function explained(error: unknown, file: string, args: readonly string[]): unknown {
  if (!(error instanceof Error)) return error;
  if ('errcode' in error && error.errcode === BUSY) {
    return new Error(
      `${file} is in use, perhaps by a service that still runs. Stop it, or begin another beside it: ${OTHER_PORTS} --data .data/second.sqlite`,
    );
  }
  if ('errcode' in error && DAMAGED.includes(Number(error.errcode))) {
    return new Error(`${file} is damaged. Move it away to begin anew.`);
  }
  // The file is free: the person goes on with it, and with whatever else they have asked for.
  if ('port' in error && 'code' in error && error.code === 'EADDRINUSE') {
    const others = args.join(' ').replace(/--(im-)?port[ =]\S+ ?/g, '');
    const command = `${OTHER_PORTS} ${others}`.trim();
    return new Error(
      `Port ${error.port} is in use. Stop what uses it, or choose others, where earlier pictures and files don't show: ${command}`,
    );
  }
  return error;
}
