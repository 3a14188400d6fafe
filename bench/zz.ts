import './appInNode';
async function main() {
  console.debug = () => {};
  const { measureDatabase } = await import('./database');
  for (let i = 0; i < 6; i++) console.log((await measureDatabase()).slice(0, 2).map(m => (m.value / m.limit).toFixed(2) + ' ' + Math.round(m.value)).join('  '));
}
main();
