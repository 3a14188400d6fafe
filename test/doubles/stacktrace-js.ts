/** Its own reading of a line ends at the first bracket, as in a folder that is named "app (1)". */
export const getSync = () =>
  [...(new Error().stack ?? '').matchAll(/(?:\(|at )(\/.+):\d+:\d+\)?$/gm)].map(
    ([, fileName = '']) => ({ fileName }),
  );
