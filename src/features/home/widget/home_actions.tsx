import AccountIcon from "@mui/icons-material/AccountCircleOutlined";
import AddIcon from "@mui/icons-material/AddRounded";
import SwapVertIcon from "@mui/icons-material/SwapVertRounded";
import WaterDropIcon from "@mui/icons-material/WaterDropOutlined";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";

export function HomeActions() {
  const { pages } = useTranslations();
  const app = useContainer();
  const router = useRouter();
  const isRunning = useWatch(serviceRunningProvider);
  return (
    <>
      {isRunning && (
        <IconButton title={pages.connections.title} onClick={() => router.go("connections")}>
          <SwapVertIcon />
        </IconButton>
      )}
      <IconButton title={pages.leakTest.title} onClick={() => router.go("leakTest")}>
        <WaterDropIcon />
      </IconButton>
      <IconButton title="Larkfell アカウント / 账户" onClick={() => router.push("larkfellAccount")}>
        <AccountIcon />
      </IconButton>
      <IconButton
        edge="end"
        color="primary"
        aria-label={pages.profiles.add}
        onClick={() => void app.read(bottomSheetsNotifierProvider).showAddProfile()}
      >
        <AddIcon />
      </IconButton>
    </>
  );
}
