/** `npm run gallery`: a page that shows every component of the kit in every state, in both themes. */
import { startService } from '../server/service';
import { exportApp } from './build';

async function main(): Promise<void> {
  process.env.EXPO_PUBLIC_ROOT = 'gallery';
  exportApp('web', 'dist/gallery');
  const { httpUrl } = await startService({ webRoot: 'dist/gallery', httpPorts: [8087] });
  console.log(`The component kit is at ${httpUrl}`);
}

main();
