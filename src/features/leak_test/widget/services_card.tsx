import FactCheckIcon from "@mui/icons-material/FactCheckOutlined";
import Box from "@mui/material/Box";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { AsyncValue } from "../../../core/state/async_value.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { type ServiceCheckReport, ServiceStatus } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { errorText } from "../../../korvanecore/rpc_texts.ts";
import { CheckAgainButton } from "../../proxy/service_check/check_again_button.tsx";
import { ServiceCheckBody } from "../../proxy/service_check/service_check_body.tsx";
import { isRunning, serviceCheckProvider } from "../../proxy/service_check/service_check_provider.ts";
import { ServiceRequestButton } from "../../proxy/service_check/service_request_button.tsx";
import { CheckCard } from "./check_card.tsx";

/** Which online services work through the proxy in use. */
export function ServicesCard() {
  const t = useTranslations();
  const { title, about } = t.pages.leakTest.services;
  const check = useWatch(serviceCheckProvider(""));
  return (
    <CheckCard icon={<FactCheckIcon />} title={title} verdict={null} summary={summarize(check, t)} about={about}>
      <ServiceCheckBody check={check} />
      <Box sx={{ display: "flex", flexWrap: "wrap", justifyContent: "end", gap: 1 }}>
        <ServiceRequestButton />
        <CheckAgainButton tag="" variant="outlined" />
      </Box>
    </CheckCard>
  );
}

function summarize(check: AsyncValue<ServiceCheckReport>, { dialogs, pages }: Translations): string {
  const { failed, status, seenAs } = dialogs.serviceCheck;
  const { running, summary } = pages.leakTest.services;
  if (!check.value) return check.kind === "error" ? failed({ error: errorText(check.error) }) : status.checking;
  const { results, ip } = check.value;
  const count = (isMeant: (status: ServiceStatus) => boolean) => results.filter((one) => isMeant(one.status)).length;
  if (isRunning(check)) {
    return running({ done: count((one) => one !== ServiceStatus.CHECKING), total: results.length });
  }
  const working = summary({ available: count((one) => one === ServiceStatus.AVAILABLE), total: results.length });
  return ip ? `${working} · ${seenAs({ ip })}` : working;
}
