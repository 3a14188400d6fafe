/** Changes a file of the native template, once; fails where the template is no longer as we know it. */
module.exports = function replaced(text, from, to) {
  if (text.includes(to)) return text;
  if (!text.includes(from)) throw new Error(`the native template has no "${from}"`);
  return text.replace(from, () => to);
};
