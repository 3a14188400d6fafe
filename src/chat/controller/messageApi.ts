import { http } from '../../auth/http/http';

export const messageApi = {
  /** On the server, for this user; the others keep it. */
  deleteMessage: (fingerPrint: string): Promise<unknown> =>
    http.post('/message/deleteMessage', undefined, { params: { fingerPrint } }),

  /** A button of a card was pressed. */
  cardAction: (request: object): Promise<unknown> => http.post('/message/card/action', request),
};
