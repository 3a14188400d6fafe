/** The browsers that the tests drive. */
import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const MAC = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome';

/** The one that comes inside an npm package knows no windows, and is a third faster for it. */
export async function findChromium(): Promise<string> {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const installed = [...NAMES.map(find), MAC].find(path => path && existsSync(path));
  if (process.platform === 'linux') {
    return unpackChromium().catch(error => {
      if (installed) return installed;
      throw error;
    });
  }
  if (installed) return installed;
  throw new Error('No browser found. Install Chrome, or name another: CHROMIUM=… npm test');
}

/** Empty where none is installed. */
export const findFirefox = () =>
  process.env.FIREFOX ?? ['firefox', 'firefox-esr'].map(find).find(Boolean) ?? '';

function find(name: string): string {
  try {
    return execFileSync('which', [name], { encoding: 'utf8', stdio: 'pipe' }).trim();
  } catch {
    return '';
  }
}

async function unpackChromium(): Promise<string> {
  const {
    default: packaged,
    inflate,
    setupLambdaEnvironment,
  } = await import('@sparticuz/chromium');
  const path = await packaged.executablePath();
  if (execFileSync('ldd', [path], { encoding: 'utf8' }).includes('not found')) {
    // A bare machine lacks libraries that the package brings too.
    const own = dirname(require.resolve('@sparticuz/chromium'));
    const libraries = await inflate(join(own, '..', 'bin', 'al2023.tar.br'));
    setupLambdaEnvironment(join(libraries, 'lib'));
  }
  return path;
}
