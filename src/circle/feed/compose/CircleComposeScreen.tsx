import { CommonActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Keyboard, View } from 'react-native';
import { useHandedBack } from '../../../core/navigation/results';
import type { ScreenProps } from '../../../core/navigation/routes';
import {
  type CircleVisibility,
  LONGEST_POST,
  MOST_PICTURES,
  VISIBILITIES,
} from '../../../im/circle/records';
import { type PickedMedia, pickMedia } from '../../../media/pick/pick';
import { usePicking } from '../../../media/pick/usePicking';
import {
  AppText,
  Button,
  FormColumn,
  Radio,
  Screen,
  SectionHeader,
  Textarea,
  useAction,
} from '../../../ui';
import { ChosenMedia } from './ChosenMedia';
import { type Audience, mistakeIn, publish } from './publish';

type VisibilityMode = ScreenProps<'CircleVisibilityPicker'>['mode'];

/** With `mode`, friends are picked for it. */
const CHOICES: Record<CircleVisibility, { label: string; mode?: VisibilityMode }> = {
  ALL_FRIENDS: { label: '全部好友' },
  SELECTED: { label: '仅指定好友', mode: 'selected' },
  EXCLUDED: { label: '排除指定好友', mode: 'excluded' },
  PRIVATE: { label: '仅自己' },
};

export function CircleComposeScreen(handedBack: ScreenProps<'CircleCompose'>) {
  const navigation = useNavigation();
  const [text, setText] = useState('');
  const [media, setMedia] = useState<readonly PickedMedia[]>([]);
  const [audience, setAudience] = useState<Audience>({
    visibilityType: 'ALL_FRIENDS',
    visibilityUserIds: [],
  });
  const mistake = mistakeIn(media);
  const picking = usePicking(pickMedia, picked => setMedia(before => [...before, ...picked]));
  const publishing = useAction(publish, {
    failureTitle: '发布失败',
    failure: '请稍后重试',
    onDone: () => navigation.goBack(),
  });

  useHandedBack('visibilityUserIds', handedBack.visibilityUserIds, visibilityUserIds => {
    const visibilityType = handedBack.visibilityMode === 'selected' ? 'SELECTED' : 'EXCLUDED';
    setAudience({ visibilityType, visibilityUserIds });
    navigation.dispatch(CommonActions.setParams({ visibilityMode: undefined }));
  });

  const choose = (visibilityType: CircleVisibility) => {
    Keyboard.dismiss();
    const { mode } = CHOICES[visibilityType];
    const preSelected = mode ? audience.visibilityUserIds : [];
    setAudience({ visibilityType, visibilityUserIds: preSelected });
    if (mode) navigation.navigate('CircleVisibilityPicker', { mode, preSelected });
  };

  return (
    <Screen safeArea={false}>
      <FormColumn>
        <Textarea
          accessibilityLabel="动态内容"
          placeholder="分享这一刻…"
          maxLength={LONGEST_POST}
          inputStyle={{ minHeight: 120 }}
          containerStyle={{ marginBottom: 0 }}
          editable={!publishing.isBusy}
          value={text}
          onChangeText={setText}
        />
        <ChosenMedia
          media={media}
          onChange={setMedia}
          onPick={() => picking.run({ limit: MOST_PICTURES - media.length })}
          isLocked={publishing.isBusy || picking.isBusy}
        />
        {mistake && (
          <AppText role="alert" variant="footnote" tone="danger">
            {mistake}
          </AppText>
        )}
        <View role="radiogroup" aria-label="谁可以看">
          <SectionHeader title="谁可以看" />
          {VISIBILITIES.map(type => {
            const isCurrent = type === audience.visibilityType;
            const count = isCurrent ? audience.visibilityUserIds.length : 0;
            return (
              <Radio
                key={type}
                label={CHOICES[type].label + (count > 0 ? ` (${count}人)` : '')}
                checked={isCurrent}
                // The post that is on its way has its audience.
                disabled={publishing.isBusy}
                onPress={() => choose(type)}
              />
            );
          })}
        </View>
        <Button
          size="large"
          title={publishing.isBusy ? '发布中…' : '发布'}
          disabled={publishing.isBusy || picking.isBusy || mistake !== undefined}
          onPress={() => {
            Keyboard.dismiss();
            void publishing.run(text, media, audience);
          }}
        />
      </FormColumn>
    </Screen>
  );
}
