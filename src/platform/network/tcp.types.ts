export interface TcpOptions {
  host: string;
  port: number;
  tls: boolean;
  tlsCheckValidity: boolean;
}

/** Nothing is reported after `destroy` or after `onClose`. */
export interface TcpHandlers {
  onConnect(): void;
  onData(chunk: Uint8Array): void;
  onError(error: Error): void;
  onClose(): void;
}

export interface TcpSocket {
  /** May throw on a closed socket. */
  write(bytes: Uint8Array): void;
  destroy(): void;
}

/** May throw. */
export type ConnectTcp = (options: TcpOptions, handlers: TcpHandlers) => TcpSocket;
