/** page.dom/ as one HTML text, made by scripts/editorPage.js whenever the bundler starts. */
declare module 'editor-page' {
  const mobileEditorHtml: string;
  export default mobileEditorHtml;
}
