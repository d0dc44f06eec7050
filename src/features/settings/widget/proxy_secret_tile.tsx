import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import KeyIcon from "@mui/icons-material/KeyRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { InputPreferenceWidget } from "../../common/widget/input_preference_widget.tsx";
import { ConfigOptions } from "../data/config_options.ts";
import { makeProxySecret, removeProxySecret } from "../notifier/proxy_secret.ts";
import { ProxySecretText } from "./proxy_secret_text.tsx";

/** The secret of both proxies: the one for this device and the one for others. */
export function ProxySecretTile() {
  const { common, pages } = useTranslations();
  const t = pages.settings.inbound;
  const app = useContainer();
  const hasSecret = useWatch(ConfigOptions.lanSharingPassword) !== "";
  const askToRemove = async () => {
    const question = { title: t.removeSecret, message: t.removeSecretMsg, positiveBtnTxt: common.delete };
    if (await app.read(dialogNotifierProvider).showConfirmation(question)) removeProxySecret(app);
  };
  const generate = (
    <Tooltip key="generate" title={t.generateSecret}>
      <IconButton onClick={() => makeProxySecret(app)}>
        <RefreshIcon />
      </IconButton>
    </Tooltip>
  );
  const remove = (
    <Tooltip key="remove" title={common.delete}>
      <IconButton onClick={askToRemove}>
        <DeleteIcon />
      </IconButton>
    </Tooltip>
  );
  const warning = (
    <Box component="span" sx={{ color: "error.main" }}>
      {t.noSecret}
    </Box>
  );
  return (
    <InputPreferenceWidget
      icon={<KeyIcon />}
      title={t.proxySecret}
      preference={ConfigOptions.lanSharingPassword}
      isRequired
      present={(secret) => (secret ? <ProxySecretText>{secret}</ProxySecretText> : warning)}
      buttons={hasSecret ? [remove, generate] : [generate]}
    />
  );
}
