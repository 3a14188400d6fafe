import { Button } from '../controls/Button';

interface Props {
  isLoading?: boolean;
  onRetry(): void;
}

/** In place of one part of a page. `NetworkError` fills a whole one. */
export const LoadFailure = ({ isLoading, onRetry }: Props) => (
  <Button
    type="ghost"
    size="large"
    title="加载失败，点击重试"
    loading={isLoading}
    onPress={onRetry}
  />
);
