/** The groups that their owners have put on the square, and who gets in through it. */
import { JoinMode, ListingStatus } from '../../../src/circle/square/records';
import { shared } from '../../feature';
import { type Group, groupsOf } from '../../groups/groups';
import { collection } from '../../records/collection';
import { Refusal } from '../../replies';

export interface Listing {
  /** The group's. */
  id: string;
  /** Whoever has put it there. */
  listedBy?: string;
  status: number;
  offReason?: string;
  joinMode: JoinMode;
  intro: string;
  questions: { id: string; content: string; answer: string }[];
  /** Who has passed the quiz and has not come in yet. */
  passed: string[];
  exposureCount: number;
  applyCount: number;
  joinCount: number;
}

/** Of one person's: the square is everybody's. */
const MOST_LISTED = 20;
/** Characters. Whoever opens the square has the service read all of them. */
const LARGEST = 20_000;

type Counter = 'exposureCount' | 'applyCount' | 'joinCount';
type Offer = Pick<Listing, 'joinMode' | 'intro'> & {
  listedBy: string;
  questions: readonly { content: string; answer: string }[];
};

export const listingsOf = shared(context => {
  const groups = groupsOf(context);
  const records = collection<Listing>(context.database, 'square_listings', { largest: LARGEST });
  const isShown = ({ id, status }: Listing) => status === ListingStatus.listed && groups.exists(id);

  /** Also one that is not on the square now. */
  const stored = (id: string): Listing =>
    records.get(id) ?? {
      id,
      status: ListingStatus.unlisted,
      joinMode: JoinMode.direct,
      intro: '',
      questions: [],
      passed: [],
      exposureCount: 0,
      applyCount: 0,
      joinCount: 0,
    };

  function shown(id: string): Listing | undefined {
    const listing = records.get(id);
    return listing && isShown(listing) ? listing : undefined;
  }

  function count(id: string, counter: Counter): void {
    const listing = shown(id);
    if (listing) records.put({ ...listing, [counter]: listing[counter] + 1 });
  }

  const heatOf = ({ id, joinCount }: Listing) => groups.memberIds(id).length + joinCount;

  return {
    stored,
    shown,
    count,
    save: records.put,

    /** In the order in which they first came to the square. */
    all: () => records.find(isShown),
    hottest: () =>
      records
        .find(isShown)
        .map(listing => ({ listing, heat: heatOf(listing) }))
        .sort((one, other) => other.heat - one.heat)
        .map(({ listing }) => listing),

    open(id: string, { questions, ...offer }: Offer): void {
      const others = records.find(
        it => it.listedBy === offer.listedBy && it.id !== id && isShown(it),
        offer.listedBy,
      );
      if (others.length >= MOST_LISTED) {
        throw new Refusal('000403', `每人最多在广场展示 ${MOST_LISTED} 个群`);
      }
      records.put({
        ...stored(id),
        ...offer,
        status: ListingStatus.listed,
        questions: questions.map(question => ({ ...question, id: context.nextId() })),
        passed: [],
      });
    },

    /** While a group is on the square, the way in that was chosen there holds over its own settings. */
    mayWalkIn(group: Group, userId: string): boolean {
      const listing = shown(group.id);
      if (!listing) return groups.mayWalkIn(group, userId);
      const isOpen = listing.joinMode === JoinMode.direct || listing.passed.includes(userId);
      const approval = group.approval && !isOpen;
      return groups.mayWalkIn({ ...group, isPublic: isOpen, approval }, userId);
    },

    noteJoined(id: string, userId: string): void {
      const listing = shown(id);
      if (!listing) return;
      const passed = listing.passed.filter(other => other !== userId);
      // One person who comes and goes would carry it to the top of the square.
      const joinCount = listing.joinCount + Number(!groups.hasReturned(id, userId));
      records.put({ ...listing, passed, joinCount });
    },
  };
});
