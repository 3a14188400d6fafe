/** What the service's pages share: buttons that open the app's screens, and forms. */

// Outside the app there is nobody to ask.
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

const failure = document.createElement('p');
failure.setAttribute('role', 'alert');
failure.textContent = '网络异常，请稍后重试';

async function send(form, body) {
  const reply = await fetch(form.action, { method: 'POST', body });
  if (reply.redirected) return location.replace(reply.url);
  const answer = new DOMParser().parseFromString(await reply.text(), 'text/html');
  document.body.replaceWith(answer.body);
  // A browser does so by itself on the first page only.
  const field = document.querySelector('[autofocus]');
  if (field) field.focus();
}

// A form that the browser sends itself becomes a step on the way back, often one that it can't show
// again. Sent from here, its answer takes its place.
document.addEventListener('submit', event => {
  const { target: form, submitter } = event;
  // An old browser doesn't tell which button it was, and sends the form as ever.
  if (form.method !== 'post' || !submitter) return;
  event.preventDefault();
  const body = new URLSearchParams(new FormData(form));
  if (submitter.name) body.append(submitter.name, submitter.value);
  const focused = document.activeElement;
  form.inert = true;
  send(form, body).catch(() => {
    form.inert = false;
    form.lastElementChild.before(failure);
    focused.focus();
  });
});
