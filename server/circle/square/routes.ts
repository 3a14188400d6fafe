/** What a visitor sees of the square. */
import { randomInt } from 'node:crypto';
import type { Api, Context } from '../../context';
import { groupsOf } from '../../groups/groups';
import { showPerson } from '../../people/people';
import { pageOf } from '../../records/paging';
import { Refusal, success } from '../../replies';
import { type Listing, listingsOf } from './listings';

/** So many members are shown to somebody who isn't one. */
const SHOWN_MEMBERS = 9;

export function addSquareRoutes(api: Api, context: Context): void {
  const { accounts, changes } = context;
  const groups = groupsOf(context);
  const listings = listingsOf(context);

  const membersOf = (groupId: string) =>
    groups
      .memberIds(groupId)
      .slice(0, SHOWN_MEMBERS)
      .map(id => showPerson(accounts, id));

  const show = ({ id, joinMode }: Listing) => ({
    groupId: BigInt(id),
    groupName: groups.find(id).name,
    avatar: membersOf(id)
      .flatMap(({ avatar }) => avatar || [])
      .join(),
    memberCount: groups.memberIds(id).length,
    joinMode,
  });

  function expose(shown: readonly Listing[]) {
    changes.run(() => {
      for (const { id } of shown) listings.count(id, 'exposureCount');
    });
    return shown.map(show);
  }

  function fitting(all: Listing[], query: Partial<Record<string, string>>): Listing[] {
    const excluded = new Set(query.excludeIds?.split(','));
    const keyword = query.keyword?.trim().toLowerCase() ?? '';
    return all.filter(
      ({ id, joinMode }) =>
        !excluded.has(id) &&
        (!query.joinMode || query.joinMode === String(joinMode)) &&
        groups.find(id).name.toLowerCase().includes(keyword),
    );
  }

  function sorted(sort: string | undefined): Listing[] {
    if (sort === 'hot') return listings.hottest();
    return sort === 'latest' ? listings.all().reverse() : listings.all();
  }

  api.get('/groupSquare/list', request => {
    const query = request.req.query();
    const { data, total } = pageOf(fitting(sorted(query.sort), query), query);
    return success({ data: expose(data), total });
  });

  api.get('/groupSquare/match', request => {
    const strange = fitting(listings.all(), request.req.query()).filter(
      ({ id }) => !groups.roleIn(groups.find(id), request.var.account.id),
    );
    const match = strange[randomInt(strange.length || 1)];
    return success(match && expose([match])[0]);
  });

  api.get('/groupSquare/detail', request => {
    const listing = listings.shown(request.req.query('groupId') ?? '');
    if (!listing) throw new Refusal('000404', '该群不存在或已从广场下架');
    const group = groups.find(listing.id);
    const owner = showPerson(accounts, group.owner);
    return success({
      ...show(listing),
      ownerNickname: owner.nickname,
      ownerAvatar: owner.avatar,
      joined: groups.roleIn(group, request.var.account.id) !== undefined,
      announcement: group.announcement,
      intro: listing.intro,
      members: membersOf(group.id),
    });
  });

  api.get('/groupSquare/myGroups', request =>
    success(
      listings
        .all()
        .filter(({ id }) => groups.find(id).owner === request.var.account.id)
        .map(show),
    ),
  );
}
