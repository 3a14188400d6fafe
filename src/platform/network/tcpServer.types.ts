import type { TcpHandlers, TcpSocket } from './tcp.types';

export interface IncomingSocket extends TcpSocket {
  /** The peer's; "unknown" when the system names none. */
  address: string;
  /** Resolves when there is room for more, or the connection is over. */
  drained(): Promise<void>;
  /** As `destroy`, but what was written still arrives. */
  end(): void;
}

export type IncomingHandlers = Omit<TcpHandlers, 'onConnect'>;

/** Asked only in a browser: the service opens a port only for who is signed in. */
export type Identify = () => Promise<{ userId: string; token: string }>;

export interface ListenerHandlers {
  onConnection(socket: IncomingSocket): IncomingHandlers;
  /** It listens no more. */
  onError(error: Error): void;
  identify: Identify;
}

export interface TcpListener {
  /** Where others reach it. */
  host: string;
  port: number;
  /** Connections that stand are left alone. */
  close(): void;
}

/** Listens on this device's address in the local network. A browser has no say in the port. */
export type ListenTcp = (port: number, handlers: ListenerHandlers) => Promise<TcpListener>;
