import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { getCurrentConfig } from '../../core/config';
import type { ScreenProps } from '../../core/navigation/routes';
import { clipboard } from '../../platform/sharing/clipboard';
import {
  AppText,
  Button,
  FormColumn,
  GroupedScreen,
  Input,
  SegmentedControl,
  useAction,
  useThemedStyles,
} from '../../ui';
import { cardStyles } from '../cardStyles';
import { cloudDocumentApi } from '../cloudDocumentApi';
import { FailureLine } from '../FailureLine';

const EXPIRIES = [
  { value: 1, label: '1 天' },
  { value: 7, label: '7 天' },
  { value: 30, label: '30 天' },
  { value: 0, label: '永久' },
];

/** The narrowest phones have no room for it at the usual size. */
const SMALL_HINT = { fontSize: 14 };

interface Link {
  url: string;
  /** The one that it was made with, whatever the field says by now. */
  password: string;
}

export function CloudShareScreen({ resourceName, ...resource }: ScreenProps<'CloudShare'>) {
  const cards = useThemedStyles(cardStyles);
  const [password, setPassword] = useState('');
  const [expireDays, setExpireDays] = useState(7);
  const [link, setLink] = useState<Link>();
  const [error, setError] = useState('');
  const { nodeId, resourceType } = resource;

  async function createLink(terms: { password: string; expireDays: number }): Promise<Link> {
    setError('');
    const request = { ...resource, ...terms };
    const { token } = await (resourceType === 'SPACE' || resourceType === 'KNOWLEDGE'
      ? cloudDocumentApi.createResourceShare(request)
      : cloudDocumentApi.createShare(nodeId, request));
    if (!token) throw new Error('the share has no token');
    const url = `${getCurrentConfig().shareWebUrl}/share/${encodeURIComponent(token)}`;
    return { url, password: terms.password };
  }
  const create = useAction(() => createLink({ password: password.trim(), expireDays }), {
    failure: '创建分享链接失败',
    onFailure: setError,
    onDone: setLink,
  });
  const publicLink = useCopy(
    async () => `${(await createLink({ password: '', expireDays: 0 })).url}?preview=1`,
    { failure: '创建公开链接失败', onFailure: setError },
  );

  return (
    <GroupedScreen safeArea={false}>
      <FormColumn style={cards.column}>
        <View style={cards.card}>
          <View>
            <AppText variant="headline">创建外部只读分享</AppText>
            <AppText variant="subhead" tone="tertiary" numberOfLines={2}>
              {resourceName}
            </AppText>
          </View>
          <Input
            label="访问密码"
            placeholder="留空则无需密码，链接可直接打开"
            password
            autoComplete="off"
            containerStyle={cards.field}
            inputStyle={password === '' && SMALL_HINT}
            value={password}
            onChangeText={setPassword}
            onEnter={() => create.run()}
          />
          <AppText variant="subhead">有效期</AppText>
          <SegmentedControl value={expireDays} options={EXPIRIES} onChange={setExpireDays} />
          <Button
            title="创建链接"
            size="large"
            loading={create.isBusy}
            onPress={() => create.run()}
          />
        </View>
        <FailureLine text={error} />
        {link && <LinkCard key={link.url} {...link} />}
        {(resourceType === 'FILE' || resourceType === 'DOCUMENT') && (
          <View style={cards.card}>
            <AppText variant="subhead" tone="tertiary">
              公开链接无需密码且永久有效，获得链接的人都可以查看。
            </AppText>
            <Button
              title={publicLink.isCopied ? '公开链接已复制' : '复制公开链接'}
              type="outline"
              loading={publicLink.isBusy}
              onPress={() => publicLink.run()}
            />
          </View>
        )}
      </FormColumn>
    </GroupedScreen>
  );
}

function LinkCard({ url, password }: Link) {
  const cards = useThemedStyles(cardStyles);
  const copy = useCopy(async () => (password ? `${url}\n访问密码：${password}` : url), {
    failure: '复制失败',
  });
  const label = password ? '复制访问链接和访问密码' : '复制访问链接';
  return (
    <View style={cards.card}>
      <AppText variant="headline">浏览器分享链接</AppText>
      <AppText variant="subhead" tone="secondary" selectable>
        {url}
      </AppText>
      <Button
        title={copy.isCopied ? '已复制' : label}
        type="secondary"
        onPress={() => copy.run()}
      />
    </View>
  );
}

/** Milliseconds. */
const COPIED_SHOWN = 3_000;

function useCopy(
  textOf: () => Promise<string>,
  failing: { failure: string; onFailure?(sentence: string): void },
) {
  const [isCopied, setIsCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setIsCopied(false), COPIED_SHOWN);
    return () => clearTimeout(timer);
  }, [isCopied]);
  const copy = useAction(() => clipboard.setText(textOf()), {
    ...failing,
    onDone: () => setIsCopied(true),
  });
  return { ...copy, isCopied };
}
