/** Builds the web app when it has changed, then runs the service with two phones. */
import { PASSWORD, SIGN_IN_PEOPLE } from '../server/seed';
import { start } from '../server/start';
import { buildWebApp } from './build';

async function main(): Promise<void> {
  buildWebApp();
  const { httpUrls, stop } = await start(process.argv.slice(2));
  const people = SIGN_IN_PEOPLE.map(({ name, phone }) => `    ${name}  ${phone}`).join('\n');
  console.log(`
  澄语 is running. Each address is a phone of its own:

${httpUrls.map(url => `    ${url}`).join('\n')}

  These people can sign in, with the password ${PASSWORD}:

${people}

  SMS codes and captcha answers are shown here. Ctrl+C stops it.
`);
  process.once('SIGINT', () => stop().then(() => process.exit()));
}

main().catch(error => {
  console.error(error instanceof Error ? error.message : error);
  process.exitCode = 1;
});
