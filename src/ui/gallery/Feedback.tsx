import { useState } from 'react';
import { View } from 'react-native';
import { RefusedError } from '../../core/errors';
import {
  ActionBar,
  Answers,
  AppModal,
  BottomSheet,
  Button,
  choose,
  confirm,
  Empty,
  Input,
  ListRow,
  Loading,
  LoadingSpinner,
  MessageEmpty,
  NetworkError,
  QueryFallback,
  SearchEmpty,
  Skeleton,
  Snackbar,
  showToast,
  TextDialog,
} from '..';
import { QrCode } from '../QrCode';
import { portraits } from './pictures';
import { Sample } from './Sample';

type Overlay = 'dialog' | 'sheet' | 'loading' | 'text';

export function Feedback() {
  const [overlay, setOverlay] = useState<Overlay>();
  const close = () => setOverlay(undefined);
  const open = (name: Overlay) => () => setOverlay(name);
  const ignore = () => {};
  return (
    <>
      <Sample name="浮层" inRow>
        <Button type="secondary" title="AppModal" onPress={open('dialog')} />
        <Button type="secondary" title="BottomSheet" onPress={open('sheet')} />
        <Button type="secondary" title="TextDialog" onPress={open('text')} />
        <Button type="secondary" title="showToast" onPress={() => showToast('已复制到剪贴板')} />
        <Button
          type="secondary"
          title="confirm"
          onPress={() =>
            confirm('删除消息', '删除后无法恢复', { confirmText: '删除', danger: true })
          }
        />
        <Button
          type="secondary"
          title="choose"
          onPress={() =>
            choose('消息', [
              { value: 'copy', label: '复制', icon: 'content-copy' },
              { value: 'pin', label: '置顶', icon: 'pin', selected: true },
              { value: 'delete', label: '删除', icon: 'delete', danger: true },
            ])
          }
        />
        <Button
          type="secondary"
          title="Loading"
          onPress={() => {
            setOverlay('loading');
            setTimeout(close, 2000);
          }}
        />
      </Sample>
      <Sample name="ActionBar" fillsWidth>
        <ActionBar>
          <Button type="secondary" size="large" title="取消" onPress={ignore} />
          <Button size="large" title="确定" onPress={ignore} />
        </ActionBar>
      </Sample>
      <Sample name="QrCode">
        <QrCode value="澄语" size={120} />
      </Sample>
      <Sample name="QueryView · QueryList">
        <QueryFallback query={{ error: null, isFetching: true, refetch: ignore }} />
        <QueryFallback
          query={{
            error: new RefusedError('你没有查看的权限'),
            isFetching: false,
            refetch: ignore,
          }}
        />
      </Sample>
      <Sample name="Snackbar">
        <Snackbar message="已删除一条消息" actionLabel="撤销" onAction={ignore} />
        <Snackbar message="网络不稳定，消息会在恢复后自动发送" />
      </Sample>
      <Sample name="Loading">
        <Loading visible overlay={false} />
        <LoadingSpinner text="加载中..." />
        <LoadingSpinner size="large" />
      </Sample>
      <Sample name="Skeleton">
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
          <Skeleton width={44} height={44} circle />
          <View style={{ flex: 1, gap: 8 }}>
            <Skeleton width="40%" />
            <Skeleton />
          </View>
        </View>
      </Sample>
      <Sample name="Empty">
        <Empty />
        <Empty title="自带图片" image={{ uri: portraits[4] }} imageSize={80} />
        <NetworkError onButtonPress={ignore} />
        <SearchEmpty />
        <MessageEmpty />
      </Sample>

      <AppModal visible={overlay === 'dialog'} title="新建群聊" onClose={close}>
        <Input label="群名称" placeholder="给群聊起个名字" autoFocus onSubmitEditing={close} />
        <Answers confirmText="创建" style={{ paddingTop: 0 }} onConfirm={close} onCancel={close} />
      </AppModal>
      <BottomSheet visible={overlay === 'sheet'} title="创建" onClose={close}>
        {['新建日程', '预定会议', '选择已有日程'].map(title => (
          <ListRow key={title} title={title} onPress={close} />
        ))}
      </BottomSheet>
      <TextDialog
        visible={overlay === 'text'}
        title="设置备注"
        placeholder="请输入备注"
        onClose={close}
        onSubmit={close}
      />
      <Loading visible={overlay === 'loading'} />
    </>
  );
}
