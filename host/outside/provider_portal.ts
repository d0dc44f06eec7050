/*
 * Plays a provider of subscriptions: signing in to the portal gives a token, the token gives the
 * account's plans, and a plan's id is what the site expects at the end of /api/sub/. Nothing is
 * remembered between requests, as tokens are computed from the email and end dates from the clock.
 */
import { createHash } from "node:crypto";
import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import { json } from "node:stream/consumers";

interface Plan {
  readonly id: string;
  readonly name: string;
  readonly status: "active" | "grace_period" | "expired";
  readonly trafficGB: number;
  readonly trafficUsedGB: number;
  /** Until it ends. */
  readonly days: number;
}

interface Account {
  readonly email: string;
  /** What comes of signing in. */
  readonly about: string;
  readonly plans?: readonly Plan[];
  /** Stands in for an answer. */
  readonly fail?: (response: ServerResponse) => void;
}

/**
 * The days count from now, so a plan with -2 has ended two days ago whenever one asks. The status
 * is not derived from them; change both together.
 */
const plans: readonly Plan[] = [
  { id: "trial", name: "Aurora Trial", status: "expired", trafficGB: 5, trafficUsedGB: 5, days: -40 },
  { id: "mini", name: "Aurora Mini", status: "grace_period", trafficGB: 20, trafficUsedGB: 19.5, days: -2 },
  { id: "plus", name: "Aurora Plus", status: "active", trafficGB: 100, trafficUsedGB: 38.4, days: 24 },
];

/** The same for all accounts. */
export const accountPassword = "larkfell";

/** Who can sign in; the control page names them. */
export const accounts: readonly Account[] = [
  { email: "mina@larkfell.example", about: "two plans to connect with, and an old one", plans },
  { email: "new@larkfell.example", about: "no plan yet" },
  { email: "slow@larkfell.example", about: "no answer in time", fail: () => {} },
  { email: "cut@larkfell.example", about: "the connection is cut", fail: (response) => response.destroy() },
  {
    email: "page@larkfell.example",
    about: "a web page in place of an answer",
    fail: (response) => response.writeHead(502, { "content-type": "text/html" }).end("<!doctype html>Bad gateway"),
  },
];

/** The customers' portal: it signs them in and lists what they have subscribed to. */
export const portal: RequestListener = async (request, response) => {
  // The request's url is only a path, which URL can't parse without a base. The base's host goes
  // unused.
  const { pathname } = new URL(request.url ?? "", "http://portal");
  if (request.method === "POST" && pathname === "/api/customers/login") return signIn(request, response);
  // A missing or unknown token equals none of the computed ones and leaves the account undefined.
  const account = accounts.find(({ email }) => request.headers.authorization === `JWT ${tokenOf(email)}`);
  // Comes before the check of the account, so that a wrong path gets 404 even without a token.
  if (pathname !== "/api/portal/subscriptions") return answer(response, 404, { errorCode: "NOT_FOUND" });
  if (!account) return answer(response, 401, { errors: [{ message: "Please sign in again." }] });
  answer(response, 200, { docs: (account.plans ?? []).map(describe) });
};

/** The provider's web site, as far as the app needs it: the plans' subscriptions. */
export const site: RequestListener = (request, response) => {
  const plan = plans.find(({ id }) => request.url === `/api/sub/${id}`);
  if (!plan) return void response.writeHead(404).end();
  // Rounded, as the header takes whole bytes: 38.4 becomes 41231686042.
  const bytes = (gigabytes: number) => Math.round(gigabytes * 2 ** 30);
  const total = bytes(plan.trafficGB);
  const used = bytes(plan.trafficUsedGB);
  response.setHeader("profile-title", plan.name);
  response.setHeader("profile-update-interval", "12");
  response.setHeader("profile-web-page-url", "https://portal.larkfell.example/portal");
  response.setHeader(
    "subscription-userinfo",
    `upload=0; download=${used}; total=${total}; expire=${Math.round(endOf(plan).getTime() / 1000)}`,
  );
  // A subscription is one link per line, with the whole in base64.
  response.end(Buffer.from(servers.join("\n")).toString("base64"));
};

async function signIn(request: IncomingMessage, response: ServerResponse) {
  // A body that isn't JSON counts as empty, and ends in the 401 below.
  const { email, password } = (await json(request).catch(() => ({}))) as Record<string, unknown>;
  // The typed email may have capitals, so those in accounts must be in lower case.
  const account = accounts.find((account) => account.email === String(email).toLowerCase());
  if (!account || password !== accountPassword) {
    return answer(response, 401, { errors: [{ message: "The email or password provided is incorrect." }] });
  }
  // Only the right password leads here. From now on the response belongs to fail, which may leave
  // it open for good.
  if (account.fail) return account.fail(response);
  answer(response, 200, { token: tokenOf(account.email), user: { email: account.email } });
}

function answer(response: ServerResponse, status: number, body: object) {
  response.writeHead(status, { "content-type": "application/json" }).end(JSON.stringify(body));
}

/**
 * Takes days and name out of the plan, so that the rest, such as status and trafficGB, is passed
 * on as it is: "mini" gets plan.name "Aurora Mini" and an endDate two days back.
 */
const describe = ({ id, name, days, ...plan }: Plan) => ({
  ...plan,
  id,
  plan: { name },
  aggSubId: id,
  endDate: endOf({ days }).toISOString(),
});

const endOf = ({ days }: Pick<Plan, "days">) => new Date(Date.now() + days * 24 * 3600 * 1000);

/** It outlives the host, as the app's preferences do. */
const tokenOf = (email: string) => createHash("sha256").update(email).digest("base64url");

const servers = [
  "🇩🇪 Frankfurt 1",
  "🇩🇪 Frankfurt 2",
  "🇳🇱 Amsterdam",
  "🇫🇷 Paris",
  "🇬🇧 London",
  "🇹🇷 Istanbul",
  "🇯🇵 Tokyo",
  "🇺🇸 New York",
].map((name, i) => {
  // The index starts at 0 and the hosts at 1, so Paris, with index 3, is on node4.
  const host = `node${i + 1}.larkfell.example`;
  // Even indexes get vless and odd ones trojan, so that both kinds occur. The index is also the
  // last digit of the vless id, which keeps its length only while the index has one digit. The
  // names hold spaces and flags, which a link can't carry unencoded.
  return i % 2 === 0
    ? `vless://5f3c9a52-0d1e-4c7b-9a64-2f1d7b8e6c0${i}@${host}:443?security=reality&sni=cdn.example&pbk=key&fp=chrome&flow=xtls-rprx-vision#${encodeURIComponent(name)}`
    : `trojan://larkfell@${host}:443?sni=${host}#${encodeURIComponent(name)}`;
});
