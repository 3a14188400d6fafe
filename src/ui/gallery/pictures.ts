/** Portraits that need no server. A group's pictures are separated by commas: a data address holds one. */
export const portraits = Array.from({ length: 9 }, (_, index) => {
  const hue = (index * 67) % 360;
  const person = '<circle cx="4" cy="3.2" r="1.5"/><path d="M1 8a3 3 0 0 1 6 0z"/>';
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"><path fill="hsl(${hue} 45% 75%)" d="M0 0h8v8H0z"/><g fill="hsl(${hue} 35% 42%)">${person}</g></svg>`;
  return URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml' }));
});
