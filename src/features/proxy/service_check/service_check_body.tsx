/*
 * Shows a service check while it loads, when it has results and when it has failed. These aren't
 * exclusive: results that are already there stay visible during a new run and beside an error. The
 * results are a card for the address followed by rows under category headings, and a tap on either
 * opens a sheet with the details of one result.
 */
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { Fragment } from "react";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import type { AsyncValue } from "../../../core/state/async_value.ts";
import { useContainer } from "../../../core/state/react.tsx";
import {
  ServiceCategory,
  type ServiceCheckReport,
  type ServiceCheckResult,
} from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { errorText } from "../../../korvanecore/rpc_texts.ts";
import { ServiceAddressCard } from "./service_address_card.tsx";
import { ServiceCheckRow } from "./service_check_row.tsx";

/** A check in any of its states. */
export function ServiceCheckBody({ check }: { check: AsyncValue<ServiceCheckReport> }) {
  // The spinner is for a first run with nothing to show yet. On an error the message comes below
  // whatever value is kept, so that a check that breaks off halfway doesn't take its results with
  // it.
  const { failed } = useTranslations().dialogs.serviceCheck;
  return (
    <Box sx={{ display: "flex", flexDirection: "column", gap: 1, minWidth: 0 }}>
      {check.value && <ServiceCheckResults report={check.value} />}
      {check.kind === "loading" && !check.value && <CircularProgress sx={{ alignSelf: "center", m: 3 }} />}
      {check.kind === "error" && (
        <Typography role="alert" variant="bodyMedium" sx={reason}>
          {failed({ error: errorText(check.error) })}
        </Typography>
      )}
    </Box>
  );
}

/** It stays in sight wherever the results are scrolled to. */
const reason = {
  position: "sticky",
  bottom: 8,
  p: 1.5,
  borderRadius: 4,
  bgcolor: "errorContainer",
  color: "onErrorContainer",
};

/**
 * Expects the results to come grouped by category. A heading is drawn wherever the category
 * differs from that of the row before; the first row has none before it and so gets a heading too.
 * Were the order AI, streaming, AI, the AI heading would appear twice.
 */
function ServiceCheckResults({ report: { results, address } }: { report: ServiceCheckReport }) {
  const t = useTranslations();
  const sheets = useContainer().read(bottomSheetsNotifierProvider);
  // The address goes along with each result, and the sheet decides whether it has any bearing on
  // that one.
  const show = (result: ServiceCheckResult) => void sheets.showServiceCheckDetails({ result, address });
  // The address card has no details of its own and borrows those of this result. If the report has
  // no such result, the card gets no handler and can't be tapped.
  const addressCheck = results.find(({ id }) => id === "ip_type");
  return (
    <Box sx={{ display: "grid", "& button": { scrollMarginBottom: "72px" /* clear of a failure's reason */ } }}>
      {address && <ServiceAddressCard address={address} onTap={addressCheck && (() => show(addressCheck))} />}
      {results.map((result, index) => (
        <Fragment key={result.id}>
          {result.category !== results[index - 1]?.category && (
            <Typography variant="labelLarge" component="h3" color="primary" sx={{ px: 1, pt: 2, pb: 0.5 }}>
              {categoryText(t, result.category)}
            </Typography>
          )}
          <ServiceCheckRow result={result} onTap={() => show(result)} />
        </Fragment>
      ))}
    </Box>
  );
}

function categoryText({ dialogs }: Translations, category: ServiceCategory): string {
  const t = dialogs.serviceCheck.categories;
  // Categories without a case of their own, including values that a newer engine may send, are
  // headed as AI.
  switch (category) {
    case ServiceCategory.STREAMING:
      return t.streaming;
    case ServiceCategory.SOCIAL:
      return t.social;
    case ServiceCategory.IP_REPUTATION:
      return t.ipReputation;
    default:
      return t.ai;
  }
}
