import type { IncomingMessage, ServerResponse } from "node:http";
import { scenarioNames } from "./core/scenarios.ts";
import type { DevelopmentDevice } from "./device/create_device.ts";
import { windowEventNames } from "./device/desktop_window.ts";
import type { SwitchValues } from "./device/switches.ts";
import { type Html, html } from "./html.ts";
import { leakScenarioNames, leakScenarios } from "./outside/leak_test_services.ts";
import { accountPassword, accounts } from "./outside/provider_portal.ts";

const signedIn = "larkfell_logged_in";

/** A page on which a person plays what surrounds the app: the device, its user and the core. */
export function controlPage(device: DevelopmentDevice, token: string) {
  const { preferences } = device.connect();

  const actions: Readonly<Record<string, (form: FormData) => unknown>> = {
    account: (form) => preferences.write("plain", signedIn, form.has(signedIn)),
    apps(form) {
      device.installedApps.text = String(form.get("apps"));
    },
    core(form) {
      device.scenarios.speed = Number(form.get("speed")) || 1;
      for (const name of scenarioNames) device.scenarios.turn(name, form.has(name));
    },
    device: (form) => device.switches.turn(readSwitches(form, device.switches.now)),
    internet(form) {
      leakScenarios.clear();
      for (const name of leakScenarioNames) if (form.has(name)) leakScenarios.add(name);
    },
    link: (form) => device.user.opensLink(String(form.get("link"))),
    widget: (form) => device.user.tapsWidget(String(form.get("command"))),
    notification: () => void device.stopFromNotification(),
    open: async (form) => device.user.opensFiles(await readFiles(form)),
    pick: async (form) => device.user.picks(await readFiles(form)),
    window(form) {
      const event = windowEventNames.find((name) => name === form.get("event"));
      const { size, position } = device.window.state;
      const geometry = { size: readPair(form, "size") ?? size, position: readPair(form, "position") ?? position };
      if (event) device.window.send(event, geometry);
    },
    trayIcon: (form) =>
      device.window.sendFromTray({ kind: form.has("right") ? "iconRightMouseDown" : "iconMouseDown" }),
    trayItem: (form) => device.window.sendFromTray({ kind: "menuItemClick", key: String(form.get("key")) }),
  };

  async function answer(request: IncomingMessage, response: ServerResponse) {
    if (request.method !== "POST") {
      const loggedIn = (await preferences.load("plain"))[signedIn] === true;
      return response.setHeader("content-type", "text/html; charset=utf-8").end(draw(device, token, loggedIn).text);
    }
    const form = await readForm(request);
    if (form.get("token") !== token) return response.writeHead(403).end();
    await actions[String(form.get("action"))]?.(form);
    response.writeHead(303, { location: "/device" }).end();
  }
  return (request: IncomingMessage, response: ServerResponse) => {
    answer(request, response).catch((error) => response.writeHead(500).end(String(error)));
  };
}

async function readForm(request: IncomingMessage) {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part);
  return new Response(Buffer.concat(parts), {
    headers: { "content-type": request.headers["content-type"] ?? "" },
  }).formData();
}

const readFiles = (form: FormData) =>
  Promise.all(
    form
      .getAll("files")
      .filter((file) => file instanceof File)
      .map(async (file) => ({ name: file.name, content: new Uint8Array(await file.arrayBuffer()) })),
  );

/** None for anything but two numbers. */
function readPair(form: FormData, name: string) {
  const [, first, second] = /^\s*(-?\d+)\s*,\s*(-?\d+)\s*$/.exec(String(form.get(name))) ?? [];
  return first && second ? ([Number(first), Number(second)] as const) : undefined;
}

const writtenAsJson: readonly string[] = ["locales", "battery"] satisfies (keyof SwitchValues)[];

const readSwitches = (form: FormData, now: SwitchValues): Partial<SwitchValues> =>
  Object.fromEntries(
    Object.entries(now).map(([name, value]) => {
      const text = String(form.get(name) ?? "");
      if (typeof value === "boolean") return [name, form.has(name)];
      return [name, text && writtenAsJson.includes(name) ? JSON.parse(text) : text || null];
    }),
  );

function draw(device: DevelopmentDevice, token: string, loggedIn: boolean) {
  const { switches, installedApps, scenarios, recorded, window } = device;
  const form = (action: string, title: string, fields: Html | readonly Html[], button = "Set") => html`
    <form method="post" enctype="multipart/form-data">
      <h2>${title}</h2>
      <input type="hidden" name="token" value="${token}">
      ${fields}
      <button name="action" value="${action}">${button}</button>
    </form>`;
  const box = (name: string, on: boolean, label = name) => html`
    <label><input type="checkbox" name="${name}" ${on ? "checked" : ""}> ${label}</label>`;
  const field = (name: string, value: string) => html`
    <label>${name} <textarea name="${name}" rows="1">${value}</textarea></label>`;
  const { savedFiles, ...calls } = recorded;
  const { size, position, ...flags } = window.state;
  const windowState = Object.entries(flags).map(([name, isOn]) => `${name}: ${isOn}`);

  return html`<!doctype html>
<html lang="en">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width">
  <title>The device around Korvane</title>
  <style>
    body { font: 15px/1.5 system-ui, sans-serif; max-width: 60rem; margin: 2rem auto; padding: 0 1rem; color-scheme: light dark }
    form { border-top: 1px solid #8884; padding-bottom: 1rem; display: grid; gap: .4rem 1rem; grid-template-columns: repeat(auto-fill, minmax(17rem, 1fr)) }
    h2 { font-size: 1.1rem; margin: 1rem 0 .2rem; grid-column: 1 / -1 }
    button { grid-column: 1; justify-self: start; padding: .2rem 1rem }
    textarea { display: block; width: 90%; font: inherit }
    form p { margin: 0; grid-column: 1 / -1 }
    select { display: block; font: inherit }
    pre { white-space: pre-wrap; overflow-wrap: anywhere }
  </style>
  <h1>The device around Korvane</h1>
  <p><a href="/">Open the app</a></p>
  <h2>Accounts of the provider</h2>
  <p>The app signs in with one of these and the password <b>${accountPassword}</b>.</p>
  <ul>${accounts.map(({ email, about }) => html`<li><b>${email}</b>: ${about}</li>`)}</ul>
  ${form("account", "Skip the login", box(signedIn, loggedIn, "signed in, once the app is loaded again"))}
  ${form("core", "Core", [
    ...scenarioNames.map((name) => box(name, scenarios.has(name))),
    field("speed", String(scenarios.speed)),
  ])}
  ${form(
    "device",
    "Device",
    Object.entries(switches.now).map(([name, value]) =>
      typeof value === "boolean"
        ? box(name, value)
        : field(name, typeof value === "object" && value ? JSON.stringify(value) : (value ?? "")),
    ),
  )}
  ${form(
    "apps",
    "Installed apps, with a star after the packages of the system",
    html`<textarea name="apps" rows="8" style="grid-column: 1 / -1">${installedApps.text}</textarea>`,
  )}
  ${form(
    "internet",
    "What the leak test finds",
    leakScenarioNames.map((name) => box(name, leakScenarios.has(name))),
  )}
  ${form("link", "Open a link with the app", field("link", "korvane://"), "Open")}
  ${form("widget", "Tap the home-screen widget", field("command", "connect"), "Tap")}
  ${form("notification", "Stop the tunnel from its notification", [], "Stop")}
  ${form(
    "window",
    "The window on a desktop",
    [
      html`<p><output>${windowState.join(", ")}</output> (<a href="/device">look again</a>)</p>`,
      html`<label>event <select name="event">${windowEventNames.map((name) => html`<option>${name}</option>`)}</select></label>`,
      field("size", size.join(",")),
      field("position", position.join(",")),
    ],
    "Send",
  )}
  ${form("trayIcon", "Click the tray icon", box("right", false, "with the right button"), "Click")}
  ${form(
    "trayItem",
    "Pick an item of the tray's menu",
    [
      html`<p>dashboard, connection, quit, more-proxies, profile:<i>id</i>, proxy:<i>tag</i>, mode:proxy, mode:tun, copy:posix, copy:powershell, copy:cmd</p>`,
      field("key", "connection"),
    ],
    "Pick",
  )}
  ${form("open", "Open files with the app", html`<input type="file" name="files" multiple>`, "Open")}
  ${form("pick", "Choose these files in the app's next picker", html`<input type="file" name="files" multiple>`, "Choose")}
  <h2>What the app asked for</h2>
  <p>${savedFiles.map(
    ({ name, content }) => html`
    <a download="${name}" href="data:;base64,${Buffer.from(content).toString("base64")}">${name}</a>`,
  )}</p>
  <pre>${JSON.stringify(calls, null, 2)}</pre>
</html>`;
}
