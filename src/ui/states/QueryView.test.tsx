import { render, screen } from '@testing-library/react-native';
import { QueryFallback } from './QueryView';

test.each([undefined, { otherwise: '请检查网络后重试' }])(
  'what a server calls gone by its status alone is not blamed on the network: %j',
  async failure => {
    const error = Object.assign(new Error('Request failed'), { status: 404 });
    const query = { error, isFetching: false, refetch() {} };
    await render(<QueryFallback query={query} failure={failure} />);
    expect(screen.getByText('内容不存在，或无权查看')).toBeOnTheScreen();
  },
);
