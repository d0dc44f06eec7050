/*
 * Serves a list of free subscriptions and the subscriptions themselves. A path that ends in
 * /free_configs gets the whole list as JSON, one that ends an entry's sublink gets a single server
 * named after that entry, and others get 404.
 */
import type { RequestListener } from "node:http";
import type { FreeProfile } from "../../src/features/profile/model/free_profile.ts";

/**
 * The consent texts spell this address out, so a change here is needed there too.
 */
const host = "https://code.example/free";

const consent = {
  en: "Volunteers run these servers. They can see which sites you visit. [More about it](https://code.example/free)",
  fa: "این سرورها را داوطلبان اداره می‌کنند و می‌بینند که به کدام سایت‌ها سر می‌زنید. [بیشتر بدانید](https://code.example/free)",
};

/**
 * The JSON has needed_features where FreeProfile has neededFeatures, hence the type of its own.
 */
const list: readonly (Omit<FreeProfile, "neededFeatures"> & { needed_features?: readonly string[] })[] = [
  {
    region: [],
    title: { en: "Open Harbour", fa: "بندر آزاد" },
    sublink: `${host}/harbour`,
    tags: { en: ["Europe", "Everyday browsing", "No registration"], fa: ["اروپا", "وب‌گردی روزمره", "بدون ثبت‌نام"] },
    consent,
  },
  {
    region: [],
    title: { en: "Lighthouse", fa: "فانوس دریایی" },
    sublink: `${host}/lighthouse`,
    tags: { en: ["Against strong filtering", "Slower"], fa: ["برای فیلترینگ شدید", "کندتر"] },
    consent,
    needed_features: ["warp_over_proxies", "fragment"],
  },
  {
    region: ["ir"],
    title: { en: "Caravan", fa: "کاروان" },
    sublink: `${host}/caravan`,
    tags: { en: ["Made for Iran"], fa: ["ویژهٔ ایران"] },
    consent,
    needed_features: ["psiphon_over_proxies"],
  },
];

/** The maker's list of free subscriptions, and what they lead to. */
export const freeProfiles: RequestListener = ({ url = "" }, response) => {
  const free = list.find(({ sublink }) => sublink.endsWith(url));
  if (url.endsWith("/free_configs")) response.end(JSON.stringify({ profiles: list }));
  else if (free) response.end(`vless://5f3c9a52-0d1e-4c7b-9a64-2f1d7b8e6c00@free.example:443#${free.title.en}`);
  else response.writeHead(404).end("404: Not Found");
};
