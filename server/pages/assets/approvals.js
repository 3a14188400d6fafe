/** Both approval pages. They know who is looking only from the credentials that they are handed. */
const STATES = ['审批中', '已通过', '已驳回'];
/** Milliseconds, as in the app: the second of two quick taps was not meant for what it meets. */
const DOUBLE_TAP = 300;
const byId = id => document.getElementById(id);
const form = document.querySelector('form');

async function ask(path, body) {
  const token = sessionStorage.getItem('saasToken') ?? '';
  const reply = await fetch(path, {
    headers: {
      Authorization: `Bearer ${token}`,
      'X-Tenant-Id': sessionStorage.getItem('tenantId') ?? '',
    },
    ...(body && { method: 'POST', body: JSON.stringify(body) }),
  }).catch(() => Promise.reject(new Error('网络异常，请稍后重试')));
  const { code, msg, data } = await reply.json();
  if (code === 401) throw new Error('登录已失效，请从澄语重新打开此页面');
  if (code !== 200) throw new Error(msg);
  return data;
}

/** The app leaves them in the storage; a card's link brings them along, or a code for them. */
async function takeCredentials() {
  const { token, tenantId, code } = Object.fromEntries(new URLSearchParams(location.search));
  if (!token && !code) return;
  history.replaceState(history.state, '', location.pathname);
  const given = token ? { saasToken: token, tenantId } : await ask('redeem', { code });
  sessionStorage.setItem('saasToken', given.saasToken);
  sessionStorage.setItem('tenantId', given.tenantId ?? '');
}

async function show() {
  const { userName, companyName, kinds, waiting, own } = await ask('/flowable/approval/overview');
  byId('company').textContent = companyName;
  byId('status').textContent = `${userName}，你好`;
  byId('content').hidden = false;
  if (form) {
    form.elements.kind.replaceChildren(...kinds.map(kind => new Option(kind)));
  } else {
    fill(
      byId('waiting'),
      waiting.map(approval => card(approval, { canDecide: true })),
    );
    fill(
      byId('own'),
      own.map(approval => card(approval, { canDecide: false })),
    );
  }
}

function fill(list, cards) {
  const none = Object.assign(document.createElement('p'), { className: 'card note' });
  none.textContent = '暂无审批';
  list.replaceChildren(...(cards.length > 0 ? cards : [none]));
}

function card({ approvalId, title, reason, status, applicant, applyTime }, { canDecide }) {
  const article = byId('approval').content.cloneNode(true);
  const texts = {
    title,
    reason,
    state: STATES[status],
    origin: `${applicant} · ${onOwnClock(applyTime)}`,
  };
  for (const place of article.querySelectorAll('[data-shows]')) {
    place.textContent = texts[place.dataset.shows];
  }
  if (!canDecide) article.querySelector('.buttons').remove();
  for (const button of article.querySelectorAll('button')) {
    const decision = { approvalId, isApproved: button.value === 'approve' };
    button.onclick = () =>
      attempt(() => ask('/flowable/approval/decide', decision).finally(show)).then(holdStill);
  }
  return article;
}

/** The service tells Beijing's time. */
const onOwnClock = time =>
  new Date(`${time.replace(' ', 'T')}+08:00`).toLocaleString('sv', {
    dateStyle: 'short',
    timeStyle: 'short',
  });

/** Nothing can be pressed meanwhile; a failure stands at the top. */
async function attempt(work) {
  byId('content').inert = true;
  try {
    await work();
  } catch (error) {
    byId('status').textContent = error.message;
  } finally {
    byId('content').inert = false;
  }
}

/** Something else has come under the finger. */
function holdStill() {
  const { style } = byId('content');
  style.pointerEvents = 'none';
  setTimeout(() => {
    style.pointerEvents = '';
  }, DOUBLE_TAP);
}

form?.addEventListener('submit', event => {
  event.preventDefault();
  void attempt(async () => {
    await ask('/flowable/approval/apply', Object.fromEntries(new FormData(form)));
    // A second list above the one that led here would take a second press on the way out.
    if (/\/workFlow(\?|$)/.test(document.referrer)) history.back();
    else location.replace('workFlow');
  });
});

// A browser that kept the whole page would show the list as it was left.
addEventListener('pageshow', event => event.persisted && void attempt(show));

void attempt(() => takeCredentials().then(show));
