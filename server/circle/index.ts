/** Where people find each other: friends' posts, a stranger by chance, public groups. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { postsOf } from './feed/posts';
import { addFeedRoutes } from './feed/routes';
import { seedPosts } from './feed/seed';
import { addMeetRoutes } from './meet/routes';
import { addOwnerRoutes } from './square/ownerRoutes';
import { addQuizRoutes } from './square/quizRoutes';
import { addSquareRoutes } from './square/routes';
import { seedSquare } from './square/seed';

export function circle(context: Context): Feature {
  // Nobody would be left to delete them.
  context.accounts.onClose(postsOf(context).removeAllOf);
  return {
    api(api) {
      addFeedRoutes(api, context);
      addMeetRoutes(api, context);
      addSquareRoutes(api, context);
      addQuizRoutes(api, context);
      addOwnerRoutes(api, context);
    },
    seed({ people, hasHistory }) {
      if (!hasHistory) return;
      seedPosts(context, people);
      seedSquare(context);
    },
  };
}
