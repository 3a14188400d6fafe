/** What a form says of a persona. Lists come as arrays and leave as JSON text; the portrait leaves flat. */
import { asFields, asOneOf, asTextList, asTexts, type Fields } from '../../src/core/read';
import { Refusal } from '../replies';

export type Details = ReturnType<typeof readDetails>;

const LARGEST = 100_000;
const listText = (value: unknown) => JSON.stringify(asTextList(value));

/** What the form leaves out is cleared. */
export function readDetails(given: Fields) {
  const portrait = asFields(given.userProfile);
  const user = asTexts(portrait, 'name', 'location', 'identity', 'occupation', 'mbti', 'work');
  const details = {
    ...asTexts(given, 'name', 'description', 'avatar', 'gender', 'birthDate', 'occupation'),
    ...asTexts(given, 'lifestyle', 'relationship', 'instructions', 'agentDeviceId'),
    personality: listText(given.personality),
    skills: listText(given.skills),
    knowledgeRange: listText(given.knowledgeRange),
    goals: listText(given.goals),
    flaws: listText(given.flaws),
    userProfileName: user.name,
    userProfileLocation: user.location,
    userProfileIdentity: user.identity,
    userProfileOccupation: user.occupation,
    userProfileHobbies: listText(portrait.hobbies),
    userProfilePersonality: listText(portrait.personality),
    userProfileMbti: user.mbti,
    userProfileWork: user.work,
    permissionPreset: asOneOf(given.permissionPreset, ['trusted', 'readonly']) ?? 'standard',
    memoryEnabled: given.memoryEnabled !== false,
  };
  if (details.name.trim() === '') throw new Refusal('000400', '名称不能为空');
  if (JSON.stringify(details).length > LARGEST) throw new Refusal('000413', '填写的内容过长');
  return details;
}
