/** One process of a crew: does what it is told, one thing after another. */
import { constants, setPriority } from 'node:os';
import { Worker } from 'node:worker_threads';

const MOST_MEMORY = 1024 * 1024 * 1024;

// What is unpacked lies outside of the heap, whose own limit does not count it. Only another thread
// can look while this one works.
const WATCH = `
  const parent = process.ppid;
  setInterval(() => {
    const isTooMuch = process.memoryUsage.rss() > ${MOST_MEMORY};
    if (isTooMuch || process.ppid !== parent) process.kill(process.pid, 'SIGKILL');
  }, 50);`;

new Worker(WATCH, { eval: true }).unref();
setPriority(constants.priority.PRIORITY_BELOW_NORMAL);

const functions = require(process.argv[2] ?? '');

process.on('message', async ({ name, input }: { name: string; input: unknown[] }) => {
  try {
    process.send?.({ value: await functions[name](...input) });
  } catch (error) {
    process.send?.({ failure: String(error) });
  }
});
