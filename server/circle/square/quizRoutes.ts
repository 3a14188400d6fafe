/** The quiz. Its answers never leave the service; a wrong try and a skip each cost an attempt. */

import { JoinMode } from '../../../src/circle/square/records';
import { asFields, asNumber, asText } from '../../../src/core/read';
import type { Api, Context } from '../../context';
import { groupsOf } from '../../groups/groups';
import { dailyAllowance } from '../../records/allowance';
import { bodyOf, Refusal, success } from '../../replies';
import { type Listing, listingsOf } from './listings';

export const DAILY_ATTEMPTS = 10;

export function addQuizRoutes(api: Api, context: Context): void {
  const groups = groupsOf(context);
  const listings = listingsOf(context);
  const attempts = dailyAllowance(context, 'square_attempts', DAILY_ATTEMPTS);

  function quizOf(groupId: string): Listing {
    const listing = listings.shown(groupId);
    if (listing?.joinMode !== JoinMode.quiz) throw new Refusal('000404', '该群未开启答题加入');
    return listing;
  }

  function anyQuiz(userId: string, excluded: readonly string[]): Listing | undefined {
    const open = listings
      .all()
      .filter(({ id, joinMode }) => joinMode === JoinMode.quiz && !excluded.includes(id))
      .filter(({ id }) => !groups.roleIn(groups.find(id), userId));
    return open[Math.floor(Math.random() * open.length)];
  }

  api.get('/groupSquare/quiz', request => {
    const userId = request.var.account.id;
    const { groupId, excludeIds = '', index, skipGroupId } = request.req.query();
    if (skipGroupId) attempts.use(userId);
    const listing = groupId ? quizOf(groupId) : anyQuiz(userId, excludeIds.split(','));
    // Another group begins at its first question, wherever the last one was left.
    const currentIndex = groupId ? (asNumber(index) ?? 0) : 0;
    const question = listing?.questions[currentIndex];
    const remaining = attempts.left(userId);
    if (!listing || !question || remaining === 0) return success();
    return success({
      groupId: BigInt(listing.id),
      questionId: BigInt(question.id),
      maskedName: mask(groups.find(listing.id).name),
      questionContent: question.content,
      currentIndex,
      totalQuestions: listing.questions.length,
      remaining,
    });
  });

  api.post('/groupSquare/quizSubmit', async request => {
    const userId = request.var.account.id;
    const body = await bodyOf(request);
    const listing = quizOf(asText(body.groupId) ?? '');
    const answers = asFields(body.answers);
    if (attempts.left(userId) === 0) throw new Refusal('000429', '今日答题次数已用完，请明天再来');
    // The owner has saved new ones meanwhile: that is not the visitor's mistake.
    if (listing.questions.some(({ id }) => answers[id] === undefined)) {
      throw new Refusal('000409', '题目已更新，请返回后重新答题');
    }
    const passed = listing.questions.every(
      ({ id, answer }) => plain(asText(answers[id]) ?? '') === plain(answer),
    );
    if (passed) listings.save({ ...listing, passed: [...new Set(listing.passed).add(userId)] });
    else attempts.use(userId);
    return success({ passed, remaining: attempts.left(userId) });
  });
}

/** Only the first and the last character show. */
const mask = (name: string) =>
  [...name]
    .map((letter, at, { length }) => (at === 0 || at === length - 1 ? letter : '*'))
    .join('');

/** Neither case, blanks at the ends nor full-width letters make an answer wrong. */
const plain = (answer: string) => answer.normalize('NFKC').trim().toLowerCase();
