/** A tab that a person opened can't close itself, so it leaves the app for an empty page. */
export function exitApp(): void {
  window.close();
  location.replace('about:blank');
}
