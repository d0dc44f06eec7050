/*
 * Fills the sheet for one result: its verdict, the address if that decided it, how the test works,
 * the requests that were made, and buttons to copy or report it. Looks and texts are derived from
 * the result on each render, and nothing is kept here. The check of the address itself gets the
 * full card in place of the detail text and the short card. Reporting builds on copying, so that
 * both hand over the same text.
 */
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import FlagIcon from "@mui/icons-material/FlagOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer } from "../../../core/state/react.tsx";
import type { ServiceCheckAddress, ServiceCheckResult } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { useCopyAndTell } from "../../common/widget/use_copy_and_tell.ts";
import { openServiceRequestBot } from "./open_service_request_bot.ts";
import { FullServiceAddressCard, ServiceAddressCard } from "./service_address_card.tsx";
import { serviceAbout, serviceBrand } from "./service_brand.ts";
import { Region } from "./service_check_row.tsx";
import { serviceCheckText } from "./service_check_text.ts";
import { serviceDetail } from "./service_detail.ts";
import { ServiceMark } from "./service_mark.tsx";
import { serviceStatusLook } from "./service_status_look.ts";
import { StepCard } from "./step_card.tsx";

/**
 * The address is undefined when the check didn't find it; the sheet then leaves out the cards and
 * shows the rest.
 */
export interface ServiceCheckDetailsProps {
  readonly result: ServiceCheckResult;
  /** That the services see. */
  readonly address: ServiceCheckAddress | undefined;
}

/** All that the check of one service found, down to its requests. */
export default function ServiceCheckDetails({ result, address }: ServiceCheckDetailsProps) {
  const t = useTranslations();
  const { sheet, address: addressTexts } = t.dialogs.serviceCheck;
  const app = useContainer();
  const copyAndTell = useCopyAndTell(sheet.copied);
  // Returns the promise so that the report button can wait for it. The text keeps the engine's id
  // and status beside the translated name, as in "Steam store (steam): SERVICE_STATUS_AVAILABLE
  // DE".
  const copy = () => copyAndTell(serviceCheckText(t, result));
  const look = serviceStatusLook(t, result.status);
  const brand = serviceBrand(t, result.id);
  const detail = serviceDetail(t, result.detail);
  // Kept only where it explains the verdict: a Gemini result gets the address card, a Netflix one
  // doesn't, even though the address was passed in.
  const deciding = goesByAddress(result) ? address : undefined;
  // Holds the address itself or something falsy, which also tells the compiler that the address is
  // there in the first branch. An address check that found no address takes the other branch and
  // shows its detail text instead.
  const isAddressCheck = result.id === "ip_type" && deciding;
  return (
    <Box
      data-wide
      sx={{
        display: "grid",
        gap: 1.5,
        px: 2.5,
        pb: "calc(24px + env(safe-area-inset-bottom))",
        overflowWrap: "anywhere",
      }}
    >
      {/* In the reach of a remote control, so that it gets back to the top. */}
      <Box tabIndex={0} sx={{ display: "flex", alignItems: "center", gap: 2, borderRadius: 3 }}>
        <ServiceMark brand={brand} look={look} radius={22} />
        <Box sx={{ minWidth: 0 }}>
          <Typography variant="titleLarge" component="h2">
            <bdi>{brand.name}</bdi>
          </Typography>
          <Typography
            variant="titleSmall"
            component="div"
            sx={{ display: "flex", flexWrap: "wrap", columnGap: 1, color: look.color }}
          >
            {look.text}
            {result.region && <Region code={result.region} size={16} />}
          </Typography>
        </Box>
      </Box>
      {isAddressCheck ? (
        <FullServiceAddressCard address={deciding} />
      ) : (
        <>
          {detail && <Typography sx={{ color: look.color }}>{detail}</Typography>}
          {deciding && (
            <>
              <Heading>{addressTexts.title}</Heading>
              <ServiceAddressCard address={deciding} />
            </>
          )}
        </>
      )}
      <Heading>{sheet.howChecked}</Heading>
      <Typography variant="bodyMedium" color="textSecondary">
        {serviceAbout(t, result)}
      </Typography>
      <Heading>{sheet.requests}</Heading>
      {result.steps.map((step, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the steps of a result stay in their order
        <StepCard key={index} step={step} />
      ))}
      {result.steps.length === 0 && (
        <Typography variant="bodyMedium" color="textSecondary">
          {sheet.noRequests}
        </Typography>
      )}
      <Box sx={{ display: "flex", flexWrap: "wrap", justifyContent: "end", gap: 1, pt: 1 }}>
        <Button variant="outlined" startIcon={<CopyIcon />} onClick={copy}>
          {sheet.copy}
        </Button>
        <Button
          variant="tonal"
          startIcon={<FlagIcon />}
          onClick={async () => {
            // Must be finished before the link is opened, as that may take the user to another app
            // and the text should be ready by then.
            await copy(); // for the user to paste
            // Passes the id on, so that the report names this service; without one it would be a
            // request for a new service.
            await openServiceRequestBot(app, result.id);
          }}
        >
          {sheet.report}
        </Button>
      </Box>
    </Box>
  );
}

/**
 * An h3, one level below the service's name, which is the h2 of the sheet.
 */
const Heading = ({ children }: { children: string }) => (
  <Typography variant="labelLarge" component="h3" color="primary" sx={{ pt: 1 }}>
    {children}
  </Typography>
);

/**
 * Ids whose verdict rests on the address whatever the detail says. TikTok is a mixed case and is
 * told apart by its detail, which is compared with the engine's raw English text before any
 * translation; if the engine words it otherwise, the address card no longer shows for it.
 */
const judgedByAddress = ["gemini", "antigravity", "notebooklm", "qwen", "meta_ai", "ip_type"];

/** Whether the verdict rests on the address and not on the service's own page. */
const goesByAddress = ({ id, detail }: ServiceCheckResult) =>
  judgedByAddress.includes(id) ||
  (id === "tiktok" &&
    ["the page tells no region: the country of the address", "not offered in this region"].includes(detail));
