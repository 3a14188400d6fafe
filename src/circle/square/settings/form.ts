/** What an owner edits, and what of it is sent. */
import type { Offer } from '../groupSquareApi';
import { isComplete, JoinMode, type Question, type SquareGroupSettings } from '../records';

export interface Form {
  joinMode: JoinMode;
  intro: string;
  questions: FormQuestion[];
}

/** The key keeps a question's fields its own when one before it is deleted. */
export type FormQuestion = Question & { key: number };

let lastKey = 0;

export const withKey = (question: Question): FormQuestion => ({ ...question, key: ++lastKey });

export const formOf = ({ joinMode, intro, questions }: SquareGroupSettings): Form => ({
  joinMode,
  intro,
  questions: questions.map(withKey),
});

export const offerOf = (groupId: string, { joinMode, intro, questions }: Form): Offer => ({
  groupId,
  joinMode,
  intro,
  questions: (joinMode === JoinMode.quiz ? questions : [])
    .filter(isComplete)
    .map(({ content, answer }) => ({ content, answer })),
});
