import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import '../../../test/doubles/transfers';
import { sqliteService } from '../../storage';
import { VeyDocumentPreviewScreen } from './VeyDocumentPreviewScreen';

jest.mock('../../core/log');
jest.mock('@react-navigation/native', () => ({ useNavigation: () => ({}) }));
const mockShown = jest.fn();
jest.mock('../editor/CloudEditorWebView', () => ({
  CloudEditorWebView({ contentJson }: { contentJson: object }) {
    mockShown(contentJson);
    return null;
  },
}));

const replies = ['<!DOCTYPE html><title>Sign in to the Wi-Fi</title>', '{"type":"doc"}'];
const server = createServer((_, reply) => void reply.end(replies.shift()));
afterAll(async () => {
  server.close().closeAllConnections();
  await sqliteService.deleteDatabase();
});

test("a hotel's page that came in place of the document is not read again", async () => {
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const fileUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/a.vey`;
  await render(<VeyDocumentPreviewScreen fileUrl={fileUrl} fileName="纪要.vey" />);
  await userEvent.press(await screen.findByRole('button', { name: '重试' }));
  await waitFor(() => expect(mockShown).toHaveBeenCalledWith({ type: 'doc' }));
});
