import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import UndoIcon from "@mui/icons-material/UndoRounded";
import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import { useCallback, useMemo, useState } from "react";
import { PkgFlag } from "../../../core/db/tables.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { EmptyState } from "../../../core/widget/empty_state.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { installedAppsProvider } from "../data/installed_apps.ts";
import { type AppFlags, differByMany, inOrder } from "../model/app_order.ts";
import { checkboxValue, hasFlag } from "../model/pkg_flag.ts";
import { appListProvider } from "../notifier/app_list.ts";
import { AppBasedRoutingSwitch } from "../widget/app_based_routing_section.tsx";
import { AppListMenu } from "../widget/app_list_menu.tsx";
import { AppTile } from "../widget/app_tile.tsx";
import { AppsPage } from "../widget/apps_page.tsx";
import { ShareChangesBar } from "../widget/share_changes_bar.tsx";
import { useAppFilter } from "../widget/use_app_filter.ts";

/** The apps that go through the VPN, or around it. */
export default function AppListPage() {
  const { title } = useTranslations().pages.settings.routing.appBasedRouting;
  const mode = useWatch(ConfigOptions.perAppProxyModeInUse);
  if (mode) return <AppsOfMode key={mode} mode={mode} />;
  return (
    <PageScaffold title={title}>
      <Section>
        <AppBasedRoutingSwitch />
      </Section>
    </PageScaffold>
  );
}

function AppsOfMode({ mode }: { mode: AppProxyMode }) {
  const t = useTranslations();
  const { autoSelection } = t.pages.settings.routing.appBasedRouting;
  const toasts = useWatch(inAppNotificationControllerProvider);
  const isAutoOn = useWatch(Preferences.autoAppsSelectionRegion) !== null;
  const apps = useWatch(installedAppsProvider, ({ value }) => value);
  const list = useWatch(appListProvider(mode).notifier);
  const { kind, value: flags, error } = useWatch(appListProvider(mode));
  const orderedBy = useSteadyOrder(flags);
  const filter = useAppFilter(apps ?? []);
  const shown = useMemo(
    () => (filter.isSearch ? filter.shown : inOrder(filter.shown, orderedBy)),
    [filter.isSearch, filter.shown, orderedBy],
  );
  const { added, removed } = useMemo(() => changesIn(flags), [flags]);

  const toggle = useCallback((packageName: string) => list.updatePkg(packageName), [list]);
  const restore = async () => {
    const turnedOff = await list.revertForceDeselection();
    if (!turnedOff) return;
    toasts.showSuccessToast(autoSelection.restored({ n: removed.length }), {
      label: t.common.undo,
      onTap: () => list.forceDeselect(turnedOff),
    });
  };
  if (kind === "error") {
    return (
      <PageScaffold title={AppProxyMode.listTitle(mode, t)}>
        <EmptyState icon={<ErrorIcon />} title={ErrorPresenter.presentShortError(t, error)} />
      </PageScaffold>
    );
  }
  return (
    <AppsPage
      title={AppProxyMode.listTitle(mode, t)}
      filter={filter}
      apps={apps && flags && shown}
      menu={<AppListMenu mode={mode} />}
      chips={
        removed.length > 0 && (
          <Chip
            icon={<UndoIcon data-directed />}
            label={autoSelection.restore({ n: removed.length })}
            onClick={restore}
          />
        )
      }
      footer={isAutoOn && added.length + removed.length > 0 && <ShareChangesBar added={added} removed={removed} />}
    >
      {({ packageName, name }) => {
        const own = flags?.get(packageName) ?? 0;
        return (
          <AppTile
            packageName={packageName}
            name={name}
            mark={hasFlag(own, PkgFlag.autoSelection) && autoTag}
            checked={checkboxValue(own)}
            isFirst={packageName === shown[0]?.packageName}
            isLast={packageName === shown.at(-1)?.packageName}
            onTap={toggle}
          />
        );
      }}
    </AppsPage>
  );
}

const autoTag = <AutoTag />;

function AutoTag() {
  return (
    <Box component="span" sx={{ ml: 1, typography: "labelMedium", color: "primary.main", whiteSpace: "nowrap" }}>
      {useTranslations().pages.settings.routing.appBasedRouting.autoTag}
    </Box>
  );
}

/** A tap leaves its row where it is; when many apps change, the list is put in order again. */
function useSteadyOrder(flags: AppFlags = noFlags): AppFlags {
  const [order, setOrder] = useState({ latest: flags, by: flags });
  if (order.latest === flags) return order.by;
  const by = order.latest === noFlags || differByMany(order.latest, flags) ? flags : order.by;
  setOrder({ latest: flags, by });
  return by;
}

const noFlags: AppFlags = new Map();

function changesIn(flags: AppFlags = noFlags) {
  const all = [...flags].map(([packageName, own]) => ({
    packageName,
    isOn: checkboxValue(own),
    isAuto: hasFlag(own, PkgFlag.autoSelection),
  }));
  return {
    added: all.filter(({ isOn, isAuto }) => isOn && !isAuto).map(({ packageName }) => packageName),
    removed: all.filter(({ isOn, isAuto }) => isOn === false && isAuto).map(({ packageName }) => packageName),
  };
}
