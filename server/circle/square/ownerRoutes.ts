/** Putting a group on the square and taking it off: for its owner alone. */

import {
  isComplete,
  isTooShortToMask,
  JOIN_MODES,
  JoinMode,
  ListingStatus,
  LONGEST_SQUARE_TEXT,
} from '../../../src/circle/square/records';
import { asList, asOneOf, asText, asTexts, type Fields } from '../../../src/core/read';
import type { Api, Context } from '../../context';
import { groupsOf, MANAGERS } from '../../groups/groups';
import { membershipOf } from '../../groups/membership';
import { bodyOf, Refusal, success } from '../../replies';
import { listingsOf } from './listings';

const SENSITIVE_WORDS = ['赌博', '诈骗', '传销', '毒品', '色情'];

export function addOwnerRoutes(api: Api, context: Context): void {
  const groups = groupsOf(context);
  const listings = listingsOf(context);
  const ownGroup = (groupId: unknown, userId: string) =>
    groups.enter(asText(groupId) ?? '', userId, ['owner']);

  // Stands before opening and closing alike. Without it on closing, a group that was taken down
  // could be set to unlisted and then opened again.
  function changeable(groupId: string) {
    const listing = listings.stored(groupId);
    if (listing.status === ListingStatus.takenDown) {
      throw new Refusal('000403', '该群已被平台下架，请联系运营');
    }
    return listing;
  }

  api.get('/groupSquare/mine', request => {
    const { id, name } = ownGroup(request.req.query('groupId'), request.var.account.id);
    // Who has passed the quiz is left out of the answer. The questions stay in it together with
    // their answers, since this goes to the owner.
    const { passed: _, ...settings } = listings.stored(id);
    // `findIndex` counts from 0 and gives -1 for a group that is not on the square. Adding 1 makes
    // the first place 1 and a missing group 0, which is sent as null.
    const rank = listings.hottest().findIndex(listing => listing.id === id) + 1;
    return success({ ...settings, groupName: name, hotRank: rank || null });
  });

  api.post('/groupSquare/open', async request => {
    const body = await bodyOf(request);
    const listedBy = request.var.account.id;
    const { id, name } = ownGroup(body.groupId, listedBy);
    // Called only for its refusal, which has to come before anything is written. The listing it
    // returns is not needed, because `open` reads the stored one again.
    changeable(id);
    listings.open(id, { ...readOffer(body, name), listedBy });
    return success();
  });

  api.post('/groupSquare/close', async request => {
    const { id } = ownGroup((await bodyOf(request)).groupId, request.var.account.id);
    // Only the status changes. Intro, questions and counters stay stored, so the owner still sees
    // them under `mine`, and the counters go on from there when the group is opened again.
    listings.save({ ...changeable(id), status: ListingStatus.unlisted });
    return success();
  });

  api.post('/groupSquare/applyHandle', async request => {
    const { groupId, applicant, agree } = await bodyOf(request);
    const by = request.var.account.id;
    // Unlike the other routes, this one admits everybody in `MANAGERS`, not just the role of
    // owner.
    const group = groups.enter(asText(groupId) ?? '', by, MANAGERS);
    // Only the boolean true accepts: a missing `agree`, the text "true" or the number 1 turns the
    // applicant down.
    context.changes.run(() =>
      membershipOf(context).decide(group, asText(applicant) ?? '', {
        accepted: agree === true,
        by,
      }),
    );
    return success();
  });
}

/**
 * Turns the request's body into an offer or refuses it. Nothing is stored here, so a refusal
 * leaves the present listing as it was.
 */
function readOffer(body: Fields, groupName: string) {
  const joinMode = asOneOf(body.joinMode, JOIN_MODES);
  if (joinMode === undefined) throw new Refusal('000400', '请选择入群方式');
  const intro = asText(body.intro) ?? '';
  const isQuiz = joinMode === JoinMode.quiz;
  // Questions sent with another way of joining are ignored. Incomplete ones are dropped without a
  // word, so a quiz with one complete and one incomplete question goes through with one, and is
  // refused only when none remains.
  const questions = asList(isQuiz ? body.questions : [])
    .map(question => asTexts(question, 'content', 'answer'))
    .filter(isComplete);
  if (isQuiz && questions.length === 0) throw new Refusal('000400', '请至少添加一道题目');
  if (isQuiz && isTooShortToMask(groupName)) {
    throw new Refusal('000400', '答题入群的群名称至少 4 个字');
  }
  // The intro, each question and each answer are measured one by one against the limit, not as a
  // sum.
  const texts = [intro, ...questions.flatMap(({ content, answer }) => [content, answer])];
  if (texts.some(text => text.length > LONGEST_SQUARE_TEXT))
    throw new Refusal('000400', '内容过长');
  // A word counts wherever it occurs, also inside a longer one, and a single hit in any of the
  // texts refuses the whole offer.
  if (texts.some(text => SENSITIVE_WORDS.some(word => text.includes(word)))) {
    throw new Refusal('000132', '内容包含敏感词');
  }
  return { joinMode, intro, questions };
}
