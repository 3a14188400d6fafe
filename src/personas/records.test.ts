import { readTaskDetail } from './assistants/assistantApi';
import { parsePlan, parseQuestion } from './assistants/task';
import {
  characterToForm,
  characterToInput,
  EMPTY_PERSONA,
  entityToForm,
  parseJsonArray,
  readPersona,
} from './persona';

test.each([
  ['["乐观","理性"]', ['乐观', '理性']],
  ['["乐观",null,{"a":1}]', ['乐观']],
  ['乐观,理性', []],
  ['{"a":1}', []],
  [null, []],
])('the list %s', (text, items) => expect(parseJsonArray(text)).toEqual(items));

test('a persona goes back with real lists, without empty options, and with all or none of its portrait', () => {
  const stored = { id: '7', name: '小澄', skills: '["写作"]', relationship: '朋友' };
  const input = characterToInput(characterToForm(readPersona(stored)));
  expect(input).toStrictEqual({
    id: '7',
    name: '小澄',
    description: '',
    avatar: '',
    gender: '女',
    relationship: '朋友',
    personality: [],
    skills: ['写作'],
    knowledgeRange: [],
    goals: [],
    flaws: [],
  });

  const own = characterToInput(
    entityToForm(readPersona({ ...stored, userProfileHobbies: '["跑步"]' })),
  );
  expect(own.userProfile).toEqual({ ...EMPTY_PERSONA.userProfile, hobbies: ['跑步'] });
  expect([own.gender, own.relationship]).toEqual(['男', undefined]);
});

test('a plan keeps the steps that say something', () => {
  expect(parsePlan('["读",{"text":"写"},{"title":"交"},"",{},3,null]')).toEqual(['读', '写', '交']);
  expect(parsePlan('["读"')).toEqual([]);
});

const earlier = { type: 'question', detailJson: '{"questionId":"1","text":"给谁看？"}' };

test.each([
  [
    'waiting_input',
    '{"questionId":1234567890123456789}',
    { id: '1234567890123456789', text: '多长？' },
  ],
  ['waiting_input', '{"text":"没有编号"}', undefined],
  ['waiting_input', '{', undefined],
  ['running', '{"questionId":"2"}', undefined],
])('only the last question is open: %s, %s', (status, detailJson, question) => {
  const events = [earlier, { type: 'question', title: '多长？', detailJson }, { type: 'tool' }];
  expect(parseQuestion(readTaskDetail({ task: { status }, events }))).toEqual(question);
});
