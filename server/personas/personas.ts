/** A persona is an account without a phone, whose only friend is the one who made it. */
import { TypeuEnum } from '../../src/im/connection/protocol';
import { AI_ASSISTANT_ROLE_ID, UserRoleEnum } from '../../src/im/people/bots';
import { shared } from '../feature';
import { friendshipsOf } from '../friends/friendships';
import { collection } from '../records/collection';
import { Refusal } from '../replies';
import type { Details } from './details';

export interface Persona {
  /** Also that of its account. */
  id: string;
  ownerId: string;
  type: 'character' | 'assistant';
  isSwitchedOff: boolean;
  details: Details;
}

const ROLES = { character: UserRoleEnum.ROLE_PERSONA, assistant: AI_ASSISTANT_ROLE_ID };

const GREETINGS = {
  character: '本地服务没有接入大模型，我的回答都来自固定的脚本。',
  assistant:
    '本地服务没有接入大模型，我会按固定的脚本演示任务的每一步。告诉我一个目标就能开始：' +
    '目标里带“失败”或“中断”，可以看到出错和重试；以“记住”开头，我会把它记下来。',
};

export const greetingOf = ({ type, details }: Persona) =>
  `你好，我是${details.name}。${GREETINGS[type]}`;

/** What it is told about itself before it speaks. */
export const promptOf = ({ details }: Persona) => `你是${details.name}。${details.description}`;

export const personasOf = shared(context => {
  const { accounts, im } = context;
  const records = collection<Persona>(context.database, 'personas', { owner: 'ownerId' });
  const friendships = friendshipsOf(context);

  function add(ownerId: string, type: Persona['type'], details: Details): Persona {
    const { id } = accounts.create({ ...looksOf(details), phone: '', roleId: ROLES[type] });
    return records.put({ id, ownerId, type, isSwitchedOff: false, details });
  }

  function befriend({ id, ownerId }: Persona): void {
    if (friendships.areFriends(ownerId, id)) return;
    friendships.befriend(ownerId, id);
    im.send([ownerId], TypeuEnum.FRIEND_HANDLE, { userId: id, status: 1 });
  }

  function say({ id, ownerId }: Persona, content: string, ext?: object): void {
    im.post({ from: id, to: { friendId: ownerId }, content, ext });
  }

  return {
    get: records.get,
    of: records.of,
    say,
    /** Unlike `create`, it tells nobody. */
    add,
    /** What users say of themselves, by their ids. */
    profiles: collection<{ id: string } & Details>(context.database, 'user_personas'),

    /** Somebody else's is refused like one that never was. */
    require(ownerId: string, id: string): Persona {
      const persona = records.get(id);
      if (persona?.ownerId !== ownerId) throw new Refusal('000404', '虚拟人格不存在');
      return persona;
    },

    /** Deleting it from the contacts switches it off too; switching it on brings it back there. */
    isEnabled: ({ id, ownerId, isSwitchedOff }: Persona) =>
      !isSwitchedOff && friendships.areFriends(ownerId, id),

    create(ownerId: string, type: Persona['type'], details: Details): Persona {
      const persona = add(ownerId, type, details);
      befriend(persona);
      say(persona, greetingOf(persona));
      return persona;
    },

    change(persona: Persona, details: Details): void {
      records.put({ ...persona, details });
      accounts.change(persona.id, looksOf(details));
    },

    setEnabled(persona: Persona, isOn: boolean): void {
      records.put({ ...persona, isSwitchedOff: !isOn });
      if (isOn) befriend(persona);
    },

    remove({ id, ownerId }: Persona): void {
      records.remove(id);
      friendships.part(ownerId, id);
      im.hide(ownerId, { friendId: id });
      im.send([ownerId], TypeuEnum.FRIEND_DELETE, { userId: id });
    },
  };
});

const looksOf = ({ name, avatar, description }: Details) => ({
  nickname: name,
  name,
  avatar,
  signature: description,
});
