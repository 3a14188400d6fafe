/** Before the tests: whoever runs one of them tests the app as it is now, not as it was last built. */
import { buildWebApp } from '../../scripts/build';

export default function build(): void {
  if (!process.env.WEB_ROOT) buildWebApp();
}
