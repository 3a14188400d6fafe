/**
 * A persona has two forms on the wire: the server gives it flat, with lists as JSON text, and takes
 * it with real lists and the user's portrait as an object.
 */
import { parseOrNothing } from '../core/json';
import { asFields, asText, asTextList, asTexts } from '../core/read';

export const GENDERS = ['男', '女'];
export const RELATIONSHIPS = ['夫妻', '朋友', '同事', '兄妹', '恋人', '导师'];

/** A character, an AI assistant, or the user's own profile. What the server leaves out is empty. */
export type Persona = ReturnType<typeof readPersona>;

/** The user, as a persona knows them. */
export type UserPortrait = Persona['userProfile'];

/** What the character form holds. */
export type Character = ReturnType<typeof entityToForm> & { relationship?: string };

export type AssistantSettings = ReturnType<typeof assistantToForm>;

export type PersonaInput = ReturnType<typeof characterToInput | typeof assistantToInput>;

export function readPersona(value: unknown) {
  const given = asFields(value);
  const text = (name: string) => asText(given[name]) ?? '';
  return {
    ...asTexts(given, 'id', 'name', 'description', 'avatar', 'gender', 'birthDate', 'occupation'),
    ...asTexts(given, 'lifestyle', 'relationship', 'instructions', 'agentDeviceId'),
    isAssistant: given.type === 'assistant',
    enabled: given.enabled !== false,
    memoryEnabled: given.memoryEnabled !== false,
    permissionPreset: text('permissionPreset') || 'standard',
    personality: parseJsonArray(given.personality),
    skills: parseJsonArray(given.skills),
    knowledgeRange: parseJsonArray(given.knowledgeRange),
    goals: parseJsonArray(given.goals),
    flaws: parseJsonArray(given.flaws),
    userProfile: {
      name: text('userProfileName'),
      location: text('userProfileLocation'),
      identity: text('userProfileIdentity'),
      occupation: text('userProfileOccupation'),
      hobbies: parseJsonArray(given.userProfileHobbies),
      personality: parseJsonArray(given.userProfilePersonality),
      mbti: text('userProfileMbti'),
      work: text('userProfileWork'),
    },
  };
}

/** Empty for whatever is not the text of a list. */
export const parseJsonArray = (text: unknown) => asTextList(parseOrNothing(asText(text) ?? ''));

export const EMPTY_PERSONA = readPersona({});

/** The form of the user's own profile, which has no relationship. */
export function entityToForm(persona: Persona) {
  return {
    id: persona.id,
    name: persona.name,
    description: persona.description,
    avatar: persona.avatar,
    gender: persona.gender || '男',
    birthDate: persona.birthDate,
    occupation: persona.occupation,
    lifestyle: persona.lifestyle,
    personality: persona.personality,
    skills: persona.skills,
    knowledgeRange: persona.knowledgeRange,
    goals: persona.goals,
    flaws: persona.flaws,
    userProfile: persona.userProfile,
  };
}

export const characterToForm = (persona: Persona): Character => ({
  ...entityToForm(persona),
  gender: persona.gender || '女',
  relationship: persona.relationship,
});

export function characterToInput(form: Character) {
  const { id, birthDate, occupation, lifestyle, relationship, userProfile, ...always } = form;
  const hasPortrait = Object.values(userProfile).some(value => value.length > 0);
  return {
    ...always,
    ...(id && { id }),
    ...(birthDate && { birthDate }),
    ...(occupation && { occupation }),
    ...(lifestyle && { lifestyle }),
    ...(relationship && { relationship }),
    ...(hasPortrait && { userProfile }),
  };
}

export const assistantToForm = (persona: Persona) => ({
  name: persona.name,
  description: persona.description,
  avatar: persona.avatar,
  instructions: persona.instructions,
  agentDeviceId: persona.agentDeviceId,
  permissionPreset: persona.permissionPreset,
  memoryEnabled: persona.memoryEnabled,
});

export const assistantToInput = ({ agentDeviceId, ...form }: AssistantSettings) => ({
  ...form,
  type: 'assistant',
  name: form.name.trim(),
  description: form.description.trim(),
  instructions: form.instructions.trim(),
  // Without one, the server chooses the computer.
  ...(agentDeviceId && { agentDeviceId }),
  agentFailover: true,
});
