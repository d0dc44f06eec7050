import { expect, it } from "vitest";
import { english } from "../../../core/localization/translations.ts";
import { serviceDetail } from "./service_detail.ts";

it.each([
  ["Google places the address in DE", /takes this address for DE;/],
  ["Google places the address in de", /^Google places the address in de$/],
  ["offered from €12.99", /^On sale from €12\.99$/],
  ["unsupported country", /^Not offered in this region$/],
  ["", /^$/],
])("the detail %o is read as %s", (detail, text) => {
  expect(serviceDetail(english, detail)).toMatch(text);
});
