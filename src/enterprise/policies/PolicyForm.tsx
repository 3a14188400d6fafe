import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { showAlert } from '../../platform/dialogs/alert';
import { Button, FormColumn, GroupedScreen, useAction } from '../../ui';
import { Loaded } from '../parts/Loaded';
import { visitQuery } from '../queries';
import type { PolicyKind } from './policies';

interface Props<Policy> {
  kind: PolicyKind<Policy>;
  organizationId: string;
  children(policy: Policy, change: (fields: Partial<Policy>) => void, save: () => void): ReactNode;
}

/** Loads a policy, lets it be changed, and saves the changes upon what is stored by then. */
export function PolicyForm<Policy>(props: Props<Policy>) {
  const { kind, organizationId } = props;
  const query = useQuery(visitQuery(kind.name, organizationId, kind.load));
  return (
    <GroupedScreen safeArea={false}>
      <Loaded<Policy> query={query}>
        {stored => <Form key={organizationId} stored={stored} {...props} />}
      </Loaded>
    </GroupedScreen>
  );
}

function Form<Policy>(props: Props<Policy> & { stored: Policy }) {
  const { kind, organizationId } = props;
  const [stored, setStored] = useState(props.stored);
  const [changes, setChanges] = useState<Partial<Policy>>({});
  const save = useAction(
    async () => {
      const newest = await kind.load(organizationId);
      const saved = { ...newest, ...changes };
      await kind.save(organizationId, saved);
      setStored(saved);
      // The next save must not undo what a colleague makes of them until then.
      setChanges(now => (now === changes ? {} : now));
    },
    { failure: '保存失败', onDone: () => showAlert('提示', '保存成功') },
  );
  const change = (fields: Partial<Policy>) => setChanges(before => ({ ...before, ...fields }));
  const submit = () => void save.run();
  return (
    <FormColumn>
      {props.children({ ...stored, ...changes }, change, submit)}
      <Button title="保存" size="large" loading={save.isBusy} onPress={submit} />
    </FormColumn>
  );
}
