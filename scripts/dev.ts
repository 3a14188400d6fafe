/** As `npm start`, with fast refresh: the service passes on what Metro serves. */

import { spawn } from 'node:child_process';
import { start } from '../server/start';
import { EXPO, generateFiles } from './build';
import { greet } from './greet';

const METRO_PORT = 8081;

async function main(): Promise<void> {
  generateFiles();
  const metro = spawn(process.execPath, [EXPO, 'start', '--web', '--port', String(METRO_PORT)], {
    // With CI set there would be no fast refresh.
    env: { ...process.env, CI: undefined, BROWSER: 'none', EXPO_NO_TELEMETRY: '1' },
    stdio: 'inherit',
  });
  process.once('exit', () => metro.kill());
  const service = await start(process.argv.slice(2), {
    webRoot: undefined,
    metro: `http://localhost:${METRO_PORT}`,
  });
  greet(service);
}

main().catch(error => {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
});
