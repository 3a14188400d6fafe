/** Builds the web app when it has changed, then runs the service with two phones. */
import { start } from '../server/start';
import { buildWebApp } from './build';
import { greet } from './greet';

async function main(): Promise<void> {
  buildWebApp();
  const service = await start(process.argv.slice(2));
  greet(service);
  process.once('SIGINT', () => service.stop().then(() => process.exit()));
}

main().catch(error => {
  console.error(error instanceof Error ? error.message : error);
  process.exitCode = 1;
});
