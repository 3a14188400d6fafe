/** Making and changing personas, and what users tell them about themselves. */
import { asText } from '../../src/core/read';
import type { Api, Context } from '../context';
import { objectsOf } from '../objects/objects';
import { bodyOf, formOf, Refusal, success } from '../replies';
import { replyOf } from './conversation';
import { readDetails } from './details';
import { erase } from './erase';
import { NOVEL_UPLOAD, readNovelForm } from './novel';
import { type Persona, personasOf } from './personas';

export function addPersonaRoutes(api: Api, context: Context): void {
  const { changes } = context;
  const personas = personasOf(context);
  const { profiles } = personas;

  const show = (persona: Persona) => ({
    id: BigInt(persona.id),
    type: persona.type,
    enabled: personas.isEnabled(persona),
    ...persona.details,
  });

  api.get('/persona/user-profile', request => success(profiles.get(request.var.account.id)));

  api.post('/persona/user-profile/save', async request => {
    profiles.put({ id: request.var.account.id, ...readDetails(await bodyOf(request)) });
    return success();
  });

  api.get('/persona/list', request => success(personas.of(request.var.account.id).map(show)));

  api.get('/persona/:id', request =>
    success(show(personas.require(request.var.account.id, request.req.param('id')))),
  );

  api.post('/persona/create', async request => {
    const given = await bodyOf(request);
    const create = () =>
      personas.create(request.var.account.id, typeOf(given.type), readDetails(given));
    return success(show(changes.run(create)));
  });

  api.post('/persona/novel/upload', async request => {
    const { details, picture } = await readNovelForm(await formOf(request, NOVEL_UPLOAD));
    const create = () => {
      const avatar = objectsOf(context).put(picture.bytes, picture.name);
      return personas.create(request.var.account.id, 'character', { ...details, avatar });
    };
    return success(show(changes.run(create)));
  });

  api.post('/persona/:id/update', async request => {
    const given = await bodyOf(request);
    const persona = personas.require(request.var.account.id, request.req.param('id'));
    // The form of the other kind would clear all that it doesn't know.
    if (typeOf(given.type) !== persona.type) throw new Refusal('000400', '不能更改虚拟人格的类型');
    changes.run(() => personas.change(persona, readDetails(given)));
    return success();
  });

  api.post('/persona/:id/enable', request => {
    const persona = personas.require(request.var.account.id, request.req.param('id'));
    changes.run(() => personas.setEnabled(persona, request.req.query('enabled') === 'true'));
    return success();
  });

  api.post('/persona/:id/delete', request => {
    const persona = personas.require(request.var.account.id, request.req.param('id'));
    changes.run(() => erase(context, persona));
    return success();
  });

  api.post('/persona/:id/chat', async request => {
    const { message } = await bodyOf(request);
    const persona = personas.require(request.var.account.id, request.req.param('id'));
    if (!personas.isEnabled(persona)) throw new Refusal('000403', '该虚拟人格已停用');
    return success(await replyOf(context, persona, asText(message) ?? ''));
  });
}

const typeOf = (value: unknown): Persona['type'] =>
  value === 'assistant' ? 'assistant' : 'character';
