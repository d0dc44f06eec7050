import type { RequestListener } from "node:http";

/** Apps that are known to need the VPN, or to work only without it, by mode and region. */
const lists: Readonly<Record<string, string>> = {
  proxy_ir: "example.chatterbox.messenger\nexample.kitewing.*\nexample.kitewing.browser\nexample.skylark.video\n",
  direct_ir: "example.cedarbank.*\nexample.hamrah.wallet\nexample.shahrpost.delivery\nexample.townhall.gov\n",
  direct_ru: "example.cedarbank.*\r\nexample.townhall.gov\r\n",
};

/** The maker's lists of apps, as the code host gives out files. */
export const appLists: RequestListener = ({ url = "" }, response) => {
  const list = lists[url.slice(url.lastIndexOf("/") + 1)];
  if (list === undefined) response.writeHead(404).end("404: Not Found");
  else response.writeHead(200, { "content-type": "text/plain; charset=utf-8" }).end(list);
};
