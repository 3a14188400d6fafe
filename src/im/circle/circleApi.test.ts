import { http } from '../../auth/http/http';
import { HttpError } from '../../auth/http/restClient';
import { circleApi } from './circleApi';

test('a post has gone, whether the server leaves it out or says it by the status', async () => {
  jest
    .spyOn(http, 'get')
    .mockResolvedValueOnce({ code: '000000' })
    .mockRejectedValueOnce(new HttpError(404, {}));
  expect(await circleApi.getPost('7')).toBeNull();
  expect(await circleApi.getPost('7')).toBeNull();
});
