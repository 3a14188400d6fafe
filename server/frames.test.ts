import { readDetails } from './personas/details';
import { personasOf } from './personas/personas';
import { openOffice } from './testing/office';
import { frameOf, TestSocket } from './testing/testSocket';

test('whoever sends more sound than there is, or holds too many sockets, loses them', async () => {
  const office = await openOffice();
  const [userId] = office.ids;
  const persona = personasOf(office.service.context).create(
    userId,
    'character',
    readDetails({ name: '小澄' }),
  );
  const path = `/voice/ws/${persona.id}?userId=${userId}&token=${await office.token(userId)}`;
  const [oldest, loud] = [await TestSocket.open(office, path), await TestSocket.open(office, path)];
  for (let count = 0; count < 4000; count += 1) loud.speak(frameOf(0));
  await loud.refusal;
  const others = [];
  while (others.length < 10) others.push(await TestSocket.open(office, path));
  await oldest.refusal;
  await office.service.stop();
});
