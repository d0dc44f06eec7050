export const terminalShells = ["posix", "powershell", "cmd"] as const;
export type TerminalShell = (typeof terminalShells)[number];

/** Where programs on this device find the local proxy; it asks for a user and a password, or for neither. */
export interface LocalProxyEndpoint {
  readonly port: number;
  readonly user?: string;
  readonly password?: string;
}

const bypassed = "localhost,127.0.0.1,::1";

/** Pasted into a terminal, it has the programs started there use the local proxy. */
export function terminalProxyCommand(shell: TerminalShell, { port, user, password = "" }: LocalProxyEndpoint): string {
  const credentials = user === undefined ? "" : `${encodeForShell(user)}:${encodeForShell(password)}@`;
  const http = `http://${credentials}127.0.0.1:${port}`;
  const socks = `socks5://${credentials}127.0.0.1:${port}`;
  const variables = Object.entries({ HTTP_PROXY: http, HTTPS_PROXY: http, ALL_PROXY: socks, NO_PROXY: bypassed });
  switch (shell) {
    case "posix":
      return [
        `export http_proxy=${http} https_proxy=${http} all_proxy=${socks}`,
        `HTTP_PROXY=${http} HTTPS_PROXY=${http} ALL_PROXY=${socks}`,
        `no_proxy=${bypassed} NO_PROXY=${bypassed}`,
      ].join(" ");
    case "powershell":
      return variables.map(([name, value]) => `$env:${name}="${value}"`).join("; ");
    case "cmd":
      return variables.map(([name, value]) => `set "${name}=${value}"`).join(" & ");
  }
}

/** A URI component may hold `! ~ * ' ( )`, but a shell would act on them. */
const encodeForShell = (text: string) =>
  encodeURIComponent(text).replace(/[!~*'()]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);
