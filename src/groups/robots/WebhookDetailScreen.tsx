import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  BackButton,
  Button,
  confirm,
  Empty,
  FormColumn,
  GroupedScreen,
  ListRow,
  QueryView,
  RowSection,
  ScreenHeader,
  SettingsRow,
  SwitchRow,
  showToast,
  TextButton,
  useAction,
} from '../../ui';
import { WebhookAddress } from './WebhookAddress';
import { type Looks, objectionTo, WebhookLooks } from './WebhookLooks';
import {
  createWebhook,
  deleteWebhook,
  type GroupWebhook,
  resetToken,
  updateWebhook,
  updateWebhookStatus,
  webhooksQuery,
} from './webhookApi';

export function WebhookDetailScreen(props: ScreenProps<'WebhookDetail'>) {
  return (
    <GroupedScreen safeArea={false}>
      {props.mode === 'create' ? <NewWebhook {...props} /> : <KnownWebhook {...props} />}
    </GroupedScreen>
  );
}

/** Once the robot is made, its address takes the place of the button. */
function NewWebhook({ groupId }: { groupId: string }) {
  const navigation = useNavigation();
  const [looks, setLooks] = useState<Looks>({ name: '' });
  const [created, setCreated] = useState<GroupWebhook>();
  const name = looks.name.trim();
  const objection = objectionTo(looks);
  const create = useAction(() => createWebhook(groupId, name, looks.avatar), {
    failure: '创建失败',
    onDone: setCreated,
  });
  const submit = () => (objection ? showToast(objection) : create.run());
  return (
    <>
      <ScreenHeader title="添加机器人" left={<BackButton />} />
      <FormColumn>
        <WebhookLooks
          looks={looks}
          isLocked={created !== undefined}
          onChange={setLooks}
          onSubmit={submit}
        />
        {created ? (
          <>
            <WebhookAddress token={created.token} />
            <Button size="large" title="完成" onPress={() => navigation.goBack()} />
          </>
        ) : (
          <Button
            size="large"
            title={create.isBusy ? '创建中...' : '创建机器人'}
            loading={create.isBusy}
            disabled={name === ''}
            onPress={submit}
          />
        )}
      </FormColumn>
    </>
  );
}

function KnownWebhook({ groupId, webhookId }: { groupId: string; webhookId: string }) {
  const navigation = useNavigation();
  const robots = useQuery(webhooksQuery(groupId));
  const robot = robots.data?.find(({ id }) => id === webhookId);
  const [edited, setEdited] = useState<Looks>();
  const looks = edited ?? { name: robot?.name ?? '', avatar: robot?.avatar || undefined };
  const name = looks.name.trim();
  const objection = objectionTo(looks);

  const save = useAction(() => updateWebhook(groupId, webhookId, { name, avatar: looks.avatar }), {
    failure: '保存失败',
    onDone() {
      showToast('保存成功');
      navigation.goBack();
    },
  });
  const submit = () => (objection ? showToast(objection) : save.run());
  const switching = useAction(updateWebhookStatus, { failure: '操作失败', hasNotice: true });
  const reset = useAction(resetToken, {
    failure: '重置失败',
    hasNotice: true,
    onDone: () => showToast('Token 已重置'),
  });
  const removal = useAction(deleteWebhook, {
    failure: '删除失败',
    hasNotice: true,
    onDone: () => navigation.goBack(),
  });

  async function askToReset() {
    const warning = '重置后旧的 webhook URL 将立即失效';
    if (await confirm('重置 Token？', warning, { danger: true }))
      await reset.run(groupId, webhookId);
  }
  async function askToDelete() {
    const warning = '删除后该 webhook 将不可用，历史消息保留';
    if (await confirm('删除机器人？', warning, { confirmText: '删除', danger: true }))
      await removal.run(groupId, webhookId);
  }

  return (
    <>
      <ScreenHeader
        title="机器人详情"
        left={<BackButton />}
        right={
          robot && (
            <TextButton
              title={save.isBusy ? '保存中' : '完成'}
              disabled={save.isBusy}
              onPress={submit}
            />
          )
        }
      />
      <QueryView query={robots}>
        {() =>
          robot ? (
            <FormColumn>
              <WebhookLooks
                looks={looks}
                onChange={change => setEdited(held => change(held ?? looks))}
                onSubmit={submit}
              />
              {robot.token !== '' && <WebhookAddress token={robot.token} />}
              <RowSection>
                <SwitchRow
                  label="状态"
                  description={robot.isEnabled ? '启用' : '禁用'}
                  value={robot.isEnabled}
                  onValueChange={isOn => switching.run(groupId, webhookId, isOn ? 1 : 0)}
                />
                <SettingsRow label="重置 Token" onPress={askToReset} />
              </RowSection>
              <RowSection>
                <ListRow title="删除机器人" danger showChevron={false} onPress={askToDelete} />
              </RowSection>
            </FormColumn>
          ) : (
            <Empty title="机器人不存在或已删除" />
          )
        }
      </QueryView>
    </>
  );
}
