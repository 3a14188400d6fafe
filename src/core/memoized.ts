/** Works its result out once for each object, and keeps it for as long as that lives. */
export function memoized<Given extends object, Result>(compute: (given: Given) => Result) {
  const results = new WeakMap<Given, Result>();
  return (given: Given): Result => {
    const result = results.get(given) ?? compute(given);
    results.set(given, result);
    return result;
  };
}
