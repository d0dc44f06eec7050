import AppsIcon from "@mui/icons-material/AppsRounded";
import LanguageIcon from "@mui/icons-material/LanguageRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Card from "@mui/material/Card";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { SearchField } from "../../../core/widget/inputs/search_field.tsx";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { routeTestNotifierProvider } from "../notifier/route_test_notifier.ts";
import { RouteTestResult } from "./route_test_result.tsx";

/** Asks the running core which way a connection would take. */
export function RouteTestCard() {
  const t = useTranslations().pages.connections.routeTest;
  const isRunning = useWatch(serviceRunningProvider);
  const routeTest = useWatch(routeTestNotifierProvider.notifier);
  const answer = useWatch(routeTestNotifierProvider);
  const [target, setTarget] = useState("");
  const [app, setApp] = useState("");
  const isTesting = answer?.kind === "loading";
  return (
    <Card
      component="form"
      onSubmit={(event) => {
        event.preventDefault();
        if (isRunning && !isTesting) void routeTest.test(target, app);
      }}
      sx={{ flex: "none", display: "grid", gap: 1.5, mt: 1, p: 2 }}
    >
      <div>
        <Typography variant="titleMedium" component="h2">
          {t.title}
        </Typography>
        <Typography variant="bodyMedium" color="textSecondary">
          {t.subtitle}
        </Typography>
      </div>
      <Box sx={{ display: "grid", gridTemplateColumns: { sm: "1fr 1fr auto" }, alignItems: "center", gap: 1.5 }}>
        <SearchField
          icon={<LanguageIcon />}
          hint={t.hint}
          value={target}
          onChange={setTarget}
          inputMode="url"
          disabled={!isRunning}
        />
        <SearchField icon={<AppsIcon />} hint={t.appHintAndroid} value={app} onChange={setApp} disabled={!isRunning} />
        <Button type="submit" variant="tonal" disabled={!isRunning || isTesting} sx={{ justifySelf: "end" }}>
          {isTesting ? <CircularProgress size={18} aria-label={t.test} /> : t.test}
        </Button>
      </Box>
      {isRunning && (
        <Box role="status" sx={{ display: "grid", "&:empty": { display: "none" } }}>
          {answer?.kind === "error" && (
            <Typography color="error">{t.error({ message: String(answer.error) })}</Typography>
          )}
          {answer?.kind === "data" && <RouteTestResult answer={answer.value} />}
        </Box>
      )}
    </Card>
  );
}
