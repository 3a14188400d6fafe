import { collection } from '../records/collection';
import { openOffice } from '../testing/office';

test('a card is answered by its reader alone, and not from an older version of it', async () => {
  const { service, ids, request } = await openOffice({ seed: 'people and conversations' });
  const [reader, other] = ids;
  const [card] = collection(service.context.database, 'interactive_cards').find();
  const tap = (userId: string, elementId: string, value?: string) =>
    request(userId, '/message/card/action', {
      messageId: card?.id,
      elementId,
      value,
      cardVersion: 1,
    });
  const joined = { value: { card: expect.stringContaining('已报名'), cardVersion: 2 } };

  expect(await tap(other, 'decline')).toMatchObject({ code: '000404' });
  expect(await tap(reader, 'remark', '不吃辣')).toMatchObject({ value: { cardVersion: 1 } });
  expect(await tap(reader, 'join')).toMatchObject(joined);
  expect(await tap(reader, 'decline')).toMatchObject(joined);
  await service.stop();
});
