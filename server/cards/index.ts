/** What happens when somebody works an interactive card, and the picture of cards that name none. */
import { serveStatic } from '@hono/node-server/serve-static';
import { asTexts } from '../../src/core/read';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { toPng } from '../pictures';
import { collection } from '../records/collection';
import { bodyOf, Refusal, success } from '../replies';
import { type Answer, outingCard, withAction } from './outingCard';
import { seedCards } from './seed';

interface SentCard {
  /** The sequence of its message. */
  id: string;
  userId: string;
  version: number;
  answer: Answer;
}

export function cards(context: Context): Feature {
  const sent = collection<SentCard>(context.database, 'interactive_cards');
  return {
    api(api) {
      api.post('/message/card/action', async request => {
        const action = await bodyOf(request);
        const card = sent.get(asTexts(action, 'messageId').messageId);
        const answer = card?.userId === request.var.account.id && withAction(card.answer, action);
        if (!card || !answer) throw new Refusal('000404', '该卡片不支持此操作');
        // It was drawn before the card changed, on another phone for example.
        if (action.cardVersion !== card.version) return success(shown(card));

        const content = outingCard(answer);
        // A field reports as it is left, and the press that follows still names the form as it was.
        const version = card.version + (answer.decision === card.answer.decision ? 0 : 1);
        const changed = { ...card, answer, version };
        context.changes.run(() => {
          sent.put(changed);
          context.im.replace(card.id, { content, ext: { cardVersion: version } });
        });
        return success(content === outingCard(card.answer) ? null : shown(changed));
      });
    },

    pages(site) {
      // What the developer tools' example messages point at.
      site.get('/samples/*', serveStatic({ root: __dirname }));
      site.get('/resources/avatar/avatar10.png', async request =>
        request.body(await toPng(NOBODY, { scale: 10 }), 200, {
          'Content-Type': 'image/png',
          'Cache-Control': 'max-age=86400',
        }),
      );
    },

    seed(seed) {
      if (!seed.hasHistory) return;
      for (const card of seedCards(context, seed)) sent.put({ ...card, version: 1, answer: {} });
    },
  };
}

const shown = ({ answer, version }: SentCard) => ({
  card: outingCard(answer),
  cardVersion: version,
});

const NOBODY = `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" fill="#fff">
  <rect width="24" height="24" fill="#b8c4d4"/>
  <circle cx="12" cy="9.5" r="4"/><ellipse cx="12" cy="22" rx="8" ry="7"/>
</svg>`;
