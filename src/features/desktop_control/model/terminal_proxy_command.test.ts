import { execFileSync } from "node:child_process";
import { expect, it } from "vitest";
import { terminalProxyCommand } from "./terminal_proxy_command.ts";

it("sets the eight variables in a real shell, whatever the password holds", () => {
  const password = `it's (a) *!~ "$HOME" \`id\`;&|\\ @:/#%ü`;
  const command = terminalProxyCommand("posix", { port: 2080, user: "korvane", password });
  const printed = execFileSync("/bin/sh", ["-c", `${command}\n/usr/bin/env`], { env: {}, encoding: "utf8" });
  const variables = Object.fromEntries([...printed.matchAll(/^(\w+_proxy)=(.*)$/gim)].map((match) => match.slice(1)));

  const encoded = new URL(variables.http_proxy).password;
  expect(decodeURIComponent(encoded)).toBe(password);
  expect(encoded).toMatch(/^[\w%]+$/); // only an interactive shell would act on a "!"
  const http = `http://korvane:${encoded}@127.0.0.1:2080`;
  const socks = `socks5://korvane:${encoded}@127.0.0.1:2080`;
  const bypassed = "localhost,127.0.0.1,::1";
  expect(variables).toEqual({
    ...{ http_proxy: http, https_proxy: http, all_proxy: socks, no_proxy: bypassed },
    ...{ HTTP_PROXY: http, HTTPS_PROXY: http, ALL_PROXY: socks, NO_PROXY: bypassed },
  });
});

it.each([
  [
    "powershell",
    '$env:HTTP_PROXY="http://127.0.0.1:2080"; $env:HTTPS_PROXY="http://127.0.0.1:2080"; $env:ALL_PROXY="socks5://127.0.0.1:2080"; $env:NO_PROXY="localhost,127.0.0.1,::1"',
  ],
  [
    "cmd",
    'set "HTTP_PROXY=http://127.0.0.1:2080" & set "HTTPS_PROXY=http://127.0.0.1:2080" & set "ALL_PROXY=socks5://127.0.0.1:2080" & set "NO_PROXY=localhost,127.0.0.1,::1"',
  ],
] as const)("writes the command for %s", (shell, command) => {
  expect(terminalProxyCommand(shell, { port: 2080 })).toBe(command);
});
