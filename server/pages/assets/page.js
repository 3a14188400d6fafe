/** Buttons that open one of the app's screens. Outside the app there is nobody to ask. */
const inPhone = window.ReactNativeWebView;
const inFrame = window.parent !== window;

for (const button of document.querySelectorAll('[data-open]')) {
  button.hidden = !inPhone && !inFrame;
  button.addEventListener('click', () => {
    const payload = { path: button.dataset.open };
    const message = JSON.stringify({ source: 'vey-topic', type: 'navigate', payload });
    if (inPhone) inPhone.postMessage(message);
    else window.parent.postMessage(message, '*');
  });
}
