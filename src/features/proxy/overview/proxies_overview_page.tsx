/*
 * Shows the page of one proxy group: the list in the middle, sorting and menus at the top, and a
 * floating button that measures delays. The group's state comes from the watched provider and its
 * actions from that provider's notifier. The speed test goes through a dialog first and runs once
 * the dialog is confirmed, whereas the delay test starts at once.
 */
import BoltIcon from "@mui/icons-material/BoltRounded";
import SpeedIcon from "@mui/icons-material/SpeedRounded";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { FloatingButton } from "../../../core/widget/inputs/floating_button.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { KeepTopAction } from "../keep_top/keep_top_action.tsx";
import { proxiesOverviewNotifierProvider } from "../notifier/proxies_overview_notifier.ts";
import { ProxiesList } from "../widget/list/proxies_list.tsx";
import { ProxiesMenu, ProxiesSortMenu } from "../widget/list/proxies_menus.tsx";

export default function ProxiesOverviewPage() {
  const { title, testDelay, speedTest } = useTranslations().pages.proxies;
  const app = useContainer();
  // Picks out the tag alone, so that new delays in the same group don't count as a change here.
  // Undefined until a group is loaded, which hides the speed test button and makes the delay test
  // fall back to "select".
  const groupTag = useWatch(proxiesOverviewNotifierProvider, ({ value }) => value?.tag);
  const proxies = useWatch(proxiesOverviewNotifierProvider.notifier);
  const testSpeeds = async () => {
    const { value } = app.read(proxiesOverviewNotifierProvider);
    // Groups and resting items are left out: five items with one group and one resting one give 3.
    // Without a loaded group the dialog gets undefined and not 0.
    const count = value?.items.filter(({ isGroup, resting }) => !isGroup && !resting).length;
    if (await app.read(dialogNotifierProvider).showSpeedTest({ count, start: true })) await proxies.speedTestAll();
  };
  return (
    <PageScaffold
      title={title}
      isWide
      actions={
        <>
          <KeepTopAction />
          {groupTag && (
            <Tooltip title={speedTest.title}>
              <IconButton onClick={testSpeeds}>
                <SpeedIcon />
              </IconButton>
            </Tooltip>
          )}
          <ProxiesSortMenu />
          <ProxiesMenu />
        </>
      }
      footer={
        <Tooltip title={testDelay} placement="left">
          <FloatingButton onClick={() => proxies.urlTest(groupTag ?? "select")}>
            <BoltIcon />
          </FloatingButton>
        </Tooltip>
      }
    >
      <ProxiesList />
    </PageScaffold>
  );
}
