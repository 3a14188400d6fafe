/** The square's records, how they are read from a reply, and the rules that the server has too. */
import { asFields, asList, asNumber, asOneOf, asText, asTexts } from '../../core/read';
import { readPerson } from '../../im/circle/records';

export const JoinMode = { direct: 0, approval: 1, quiz: 2 } as const;
export type JoinMode = (typeof JoinMode)[keyof typeof JoinMode];
export const JOIN_MODES = Object.values(JoinMode);

export const JOIN_MODE_LABELS: Record<JoinMode, string> = {
  [JoinMode.direct]: '直接加入',
  [JoinMode.approval]: '群主审核',
  [JoinMode.quiz]: '答题加入',
};
export const JOIN_MODE_OPTIONS = JOIN_MODES.map(value => ({
  value,
  label: JOIN_MODE_LABELS[value],
}));

/** Only the platform takes a group down, and its owner can't undo that. */
export const ListingStatus = { unlisted: 0, listed: 1, takenDown: 2 } as const;

/** Of an introduction, a question, an answer, the reason of an application. */
export const LONGEST_SQUARE_TEXT = 200;

export interface Question {
  content: string;
  answer: string;
}

export const isComplete = ({ content, answer }: Question) => !!content.trim() && !!answer.trim();

/** An emoji counts as one character. */
export const isTooShortToMask = (groupName: string) => !!groupName && [...groupName].length < 4;

export type SquareGroup = ReturnType<typeof readGroup>;
export type SquareGroupDetail = ReturnType<typeof readDetail>;
export type SquareGroupSettings = ReturnType<typeof readSettings>;
export type SquareQuizQuestion = ReturnType<typeof readQuizQuestion>;

export function readGroup(value: unknown) {
  const group = asFields(value);
  return {
    /** `avatar` holds those of several members, joined by commas. */
    ...asTexts(group, 'groupId', 'groupName', 'avatar'),
    memberCount: count(group.memberCount),
    joinMode: asOneOf(asNumber(group.joinMode), JOIN_MODES),
  };
}

export function readDetail(value: unknown) {
  const detail = asFields(value);
  return {
    ...readGroup(detail),
    ...asTexts(detail, 'ownerNickname', 'ownerAvatar', 'announcement', 'intro'),
    joined: detail.joined === true,
    members: asList(detail.members).map(readPerson),
  };
}

export function readSettings(value: unknown) {
  const settings = asFields(value);
  return {
    ...asTexts(settings, 'groupName', 'intro', 'offReason'),
    status: count(settings.status),
    joinMode: readGroup(settings).joinMode ?? JoinMode.direct,
    questions: asList(settings.questions).map(item => asTexts(item, 'content', 'answer')),
    exposureCount: count(settings.exposureCount),
    applyCount: count(settings.applyCount),
    joinCount: count(settings.joinCount),
    hotRank: asText(settings.hotRank),
  };
}

export function readQuizQuestion(value: unknown) {
  const question = asFields(value);
  return {
    ...asTexts(question, 'groupId', 'questionId', 'maskedName', 'questionContent'),
    currentIndex: count(question.currentIndex),
    totalQuestions: count(question.totalQuestions),
    /** Attempts that are left today. */
    remaining: count(question.remaining),
  };
}

export function readQuizResult(value: unknown) {
  const { passed, remaining } = asFields(value);
  return { passed: passed === true, remaining: count(remaining) };
}

const count = (value: unknown) => asNumber(value) ?? 0;
