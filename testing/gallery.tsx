/**
 * Every building block on one page, to work on them and to look them up; no part of the app. `npm run dev` serves it at
 * /testing/gallery.html, in another look with `?mode=black&locale=fa`.
 */
import { keyframes } from "@emotion/react";
import AddIcon from "@mui/icons-material/AddRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import EditIcon from "@mui/icons-material/EditRounded";
import LanguageIcon from "@mui/icons-material/LanguageRounded";
import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import PaletteIcon from "@mui/icons-material/PaletteOutlined";
import ShareIcon from "@mui/icons-material/ShareRounded";
import SyncIcon from "@mui/icons-material/SyncRounded";
import TuneIcon from "@mui/icons-material/TuneRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Card from "@mui/material/Card";
import CardContent from "@mui/material/CardContent";
import Checkbox from "@mui/material/Checkbox";
import Chip from "@mui/material/Chip";
import Dialog from "@mui/material/Dialog";
import DialogActions from "@mui/material/DialogActions";
import DialogContent from "@mui/material/DialogContent";
import DialogTitle from "@mui/material/DialogTitle";
import Fab from "@mui/material/Fab";
import IconButton from "@mui/material/IconButton";
import LinearProgress from "@mui/material/LinearProgress";
import Radio from "@mui/material/Radio";
import Slider from "@mui/material/Slider";
import Stack from "@mui/material/Stack";
import Switch from "@mui/material/Switch";
import Tab from "@mui/material/Tab";
import Tabs from "@mui/material/Tabs";
import ToggleButton from "@mui/material/ToggleButton";
import ToggleButtonGroup from "@mui/material/ToggleButtonGroup";
import Typography from "@mui/material/Typography";
import { type ReactNode, useMemo, useState } from "react";
import { createRoot } from "react-dom/client";
import { type AppLocale, appLocales, buildTranslations } from "../src/core/localization/app_locale.ts";
import { translationsProvider } from "../src/core/localization/translations_provider.ts";
import { useTranslations } from "../src/core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../src/core/notification/in_app_notification_controller.ts";
import { SnackBarHost } from "../src/core/notification/snack_bar_host.tsx";
import type { Platform } from "../src/core/platform/platform.ts";
import { platformProvider } from "../src/core/platform/platform_provider.ts";
import { useBreakpoint } from "../src/core/router/adaptive_layout/breakpoint.ts";
import { MyAdaptiveLayout } from "../src/core/router/adaptive_layout/my_adaptive_layout.tsx";
import { ProviderContainer } from "../src/core/state/container.ts";
import { ProviderScope, useWatch } from "../src/core/state/react.tsx";
import { type AppThemeMode, appThemeModes } from "../src/core/theme/theme_preferences.ts";
import { AppThemeProvider } from "../src/core/theme/theme_provider.tsx";
import { CountryFlag } from "../src/core/widget/country_flag.tsx";
import { EmptyState } from "../src/core/widget/empty_state.tsx";
import { supportRemoteControl } from "../src/core/widget/focus/remote_control.ts";
import { CustomTextFormField } from "../src/core/widget/inputs/custom_text_form_field.tsx";
import { LazyList } from "../src/core/widget/lists/lazy_list.tsx";
import { Section } from "../src/core/widget/lists/section.tsx";
import { SettingRow } from "../src/core/widget/lists/setting_row.tsx";
import { Logo } from "../src/core/widget/logo.tsx";
import { AmbientLoop, inLoop } from "../src/core/widget/motion/ambient_loop.tsx";
import { allowAmbientMotion, wakeAmbientMotion } from "../src/core/widget/motion/ambient_motion.ts";
import { AnimatedText, SlidingText } from "../src/core/widget/motion/animated_text.tsx";
import { CustomTextScroll } from "../src/core/widget/motion/custom_text_scroll.tsx";
import { ShimmerSkeleton } from "../src/core/widget/motion/skeleton.tsx";
import { PageScaffold } from "../src/core/widget/page_scaffold.tsx";
import { AdaptiveMenu } from "../src/core/widget/sheets/adaptive_menu.tsx";
import { BottomSheet } from "../src/core/widget/sheets/bottom_sheet.tsx";
import { DraggableSheet } from "../src/core/widget/sheets/draggable_sheet.tsx";
import { SheetHeader } from "../src/core/widget/sheets/sheet_header.tsx";
import { StatusPill } from "../src/core/widget/status_pill.tsx";
import { PageNotes } from "../src/core/widget/text/page_notes.tsx";

const query = new URLSearchParams(location.search);

const after = <T,>(members: readonly T[], member: T) => members[(members.indexOf(member) + 1) % members.length] as T;

function containerOf(locale: AppLocale) {
  const channels = { invoke: async () => null };
  return new ProviderContainer({
    overrides: [
      platformProvider.overrideWith(() => ({ build: () => ({ channels }) as unknown as Platform })),
      translationsProvider.overrideWith(() => ({ build: () => buildTranslations(locale) })),
    ],
  });
}

function Gallery() {
  const [mode, setMode] = useState((query.get("mode") ?? "system") as AppThemeMode);
  const [locale, setLocale] = useState((query.get("locale") ?? "en") as AppLocale);
  const container = useMemo(() => containerOf(locale), [locale]);
  return (
    <ProviderScope container={container}>
      <AppThemeProvider mode={mode} locale={locale}>
        <SnackBarHost>
          <Frame>
            <Blocks
              mode={mode}
              onMode={() => setMode(after(appThemeModes, mode))}
              onLocale={() => setLocale(after(Object.keys(appLocales) as AppLocale[], locale))}
            />
          </Frame>
        </SnackBarHost>
      </AppThemeProvider>
    </ProviderScope>
  );
}

function Frame({ children }: { children: ReactNode }) {
  const [branch, setBranch] = useState(0);
  const isMobile = useBreakpoint() === "mobile";
  const shell = { currentIndex: branch, canPop: false, pop: () => {}, goBranch: setBranch };
  return (
    <MyAdaptiveLayout shell={shell} isMobile={isMobile} showProfiles>
      {children}
    </MyAdaptiveLayout>
  );
}

function Blocks({ mode, onMode, onLocale }: { mode: AppThemeMode; onMode: () => void; onLocale: () => void }) {
  const t = useTranslations();
  const { general } = t.pages.settings;
  const toasts = useWatch(inAppNotificationControllerProvider);
  const [open, setOpen] = useState<"dialog" | "sheet" | "long sheet">();
  const [tab, setTab] = useState(0);
  const [on, setOn] = useState(true);
  const close = () => setOpen(undefined);
  const items = [
    { title: t.common.edit, icon: <EditIcon />, onTap: () => {} },
    { title: t.common.share, subtitle: t.common.qrCode, icon: <ShareIcon />, dividerAfter: true, onTap: () => {} },
    { title: t.common.delete, icon: <DeleteIcon />, onTap: () => {} },
  ];
  return (
    <PageScaffold
      title={t.common.appTitle}
      actions={
        <AdaptiveMenu
          items={items}
          builder={(toggle) => (
            <IconButton edge="end" onClick={toggle} aria-label={t.common.showMore}>
              <MoreVertIcon />
            </IconButton>
          )}
        />
      }
    >
      <Section title={general.title}>
        <SettingRow
          kind="choice"
          icon={<LanguageIcon />}
          title={general.locale}
          value={appLocales[t.$meta.locale].localeName}
          onClick={onLocale}
        />
        <SettingRow
          kind="choice"
          icon={<PaletteIcon />}
          title={general.themeMode}
          value={general.themeModes[mode]}
          onClick={onMode}
        />
        <SettingRow
          kind="switch"
          icon={<TuneIcon />}
          title={general.reduceAnimations}
          subtitle={general.reduceAnimationsMsg}
          checked={on}
          onChange={setOn}
        />
        <SettingRow kind="link" icon={<TuneIcon />} title={t.pages.logs.title} onClick={() => {}} />
        <SettingRow
          kind="input"
          icon={<TuneIcon />}
          title={t.common.url}
          value="https://a.example/s"
          onClick={() => {}}
        />
        <SettingRow kind="action" icon={<TuneIcon />} title={t.common.reset} onClick={() => {}} />
        <SettingRow kind="action" icon={<TuneIcon />} title={t.common.export} onClick={() => {}} disabled />
        <SettingRow
          kind="switch"
          icon={<TuneIcon />}
          title={t.common.share}
          checked={on}
          onChange={setOn}
          buttons={[
            <IconButton key="edit" aria-label={t.common.edit}>
              <EditIcon />
            </IconButton>,
          ]}
        />
      </Section>
      <Section title={general.locale} role="radiogroup">
        <SettingRow
          kind="radio"
          title="Deutsch"
          picture={<CountryFlag country="de" />}
          checked={!on}
          onClick={() => setOn(false)}
        />
        <SettingRow
          kind="radio"
          title="فارسی"
          picture={<CountryFlag country="ir" />}
          checked={on}
          onClick={() => setOn(true)}
        />
      </Section>
      <PageNotes notes={[general.enableAnalyticsMsg]} />
      <Example title="Buttons">
        <Button variant="contained">{t.common.save}</Button>
        <Button variant="tonal">{t.common.add}</Button>
        <Button variant="outlined">{t.common.edit}</Button>
        <Button>{t.common.cancel}</Button>
        <Button variant="contained" disabled>
          {t.common.save}
        </Button>
        <Button variant="tonal" color="error" startIcon={<DeleteIcon />}>
          {t.common.delete}
        </Button>
        <Button variant="contained" size="large">
          {t.common.start}
        </Button>
        <ToggleButtonGroup exclusive value="vpn">
          <ToggleButton value="proxy">Proxy</ToggleButton>
          <ToggleButton value="vpn">VPN</ToggleButton>
        </ToggleButtonGroup>
        <Fab variant="extended">
          <AddIcon />
          {t.common.add}
        </Fab>
      </Example>
      <Example title="Chips and pills">
        <Chip label={t.common.all} variant="filled" icon={<CheckIcon />} onClick={() => {}} />
        <Chip label={t.common.free} onClick={() => {}} />
        <Chip label="Trojan" onDelete={() => {}} />
        <StatusPill tone="success">84 ms</StatusPill>
        <StatusPill tone="warning">1,240 ms</StatusPill>
        <StatusPill tone="error">{t.common.timeout}</StatusPill>
        <StatusPill tone="neutral">{t.common.unknown}</StatusPill>
      </Example>
      <Example title="Selection">
        <Checkbox defaultChecked />
        <Checkbox />
        <Radio name="radio" defaultChecked />
        <Radio name="radio" />
        <Switch defaultChecked />
        <Switch defaultChecked color="alarm" />
        <Switch />
        <Switch defaultChecked disabled />
        <Slider defaultValue={40} aria-label="Slider" />
      </Example>
      <Example title="Fields">
        <CustomTextFormField label={t.common.name} initialValue="Aurora Plus" />
        <CustomTextFormField label={t.common.url} hint="https://" validator={(text) => text && t.common.invalidValue} />
        <CustomTextFormField label={t.common.configuration} hint="{}" lines={3} />
      </Example>
      <Tabs value={tab} onChange={(_, value) => setTab(value)} sx={{ mt: 2 }}>
        <Tab label={t.pages.profiles.title} />
        <Tab label={t.pages.settings.title} />
        <Tab label={t.pages.logs.title} />
      </Tabs>
      <Example title="Surfaces">
        <Button variant="tonal" onClick={() => setOpen("dialog")}>
          Dialog
        </Button>
        <Button variant="tonal" onClick={() => setOpen("sheet")}>
          Sheet
        </Button>
        <Button variant="tonal" onClick={() => setOpen("long sheet")}>
          Long sheet
        </Button>
        <Button variant="tonal" onClick={() => toasts.showInfoToast(t.common.msg.autoSave.success)}>
          Info
        </Button>
        <Button
          variant="tonal"
          onClick={() =>
            toasts.showSuccessToast(t.common.msg.import.success, { label: t.common.undo, onTap: () => {} })
          }
        >
          Success
        </Button>
        <Button variant="tonal" onClick={() => toasts.showErrorToast(t.common.msg.import.failure)}>
          Error
        </Button>
        <Card variant="outlined">
          <CardContent>
            <Typography variant="titleMedium">{t.pages.profiles.title}</Typography>
            <Typography variant="bodyMedium" color="textSecondary">
              {t.common.msg.import.success}
            </Typography>
          </CardContent>
        </Card>
      </Example>
      <Example title="Motion">
        <Button variant="tonal" onClick={wakeAmbientMotion}>
          Wake
        </Button>
        <AmbientLoop period={1600} still={<SyncIcon />} moving={<SyncIcon sx={inLoop(turn)} />} />
        <ShimmerSkeleton width={160} height={24} />
        <Button onClick={() => setOn(!on)}>Change</Button>
        <AnimatedText variant="titleMedium">{on ? t.common.resume : t.common.pause}</AnimatedText>
        <SlidingText variant="bodyMedium">{on ? t.common.showMore : t.common.showLess}</SlidingText>
        <Box sx={{ width: 160 }}>
          <CustomTextScroll variant="bodyMedium">{t.common.msg.import.confirm}</CustomTextScroll>
        </Box>
        <LinearProgress variant="determinate" value={38} aria-label="Progress" />
      </Example>
      <EmptyState
        icon={<Logo size={40} />}
        title={t.common.empty}
        message={t.common.msg.import.confirm}
        action={<Button variant="contained">{t.common.add}</Button>}
      />

      <Rows count={5} />

      <Dialog open={open === "dialog"} onClose={close}>
        <DialogTitle>{t.common.delete}</DialogTitle>
        <DialogContent>{t.common.msg.import.confirm}</DialogContent>
        <DialogActions>
          <Button onClick={close}>{t.common.cancel}</Button>
          <Button onClick={close} color="error">
            {t.common.delete}
          </Button>
        </DialogActions>
      </Dialog>
      <BottomSheet open={open === "sheet"} onClose={close}>
        <SheetHeader title={t.pages.home.quickSettings} />
        <Section>
          <SettingRow kind="switch" title={general.hapticFeedback} checked={on} onChange={setOn} />
          <SettingRow kind="choice" title={t.pages.settings.inbound.serviceMode} value="VPN" onClick={() => {}} />
        </Section>
      </BottomSheet>
      <DraggableSheet open={open === "long sheet"} onClose={close}>
        <Rows count={1000} />
      </DraggableSheet>
    </PageScaffold>
  );
}

/** They can be moved. */
function Rows({ count }: { count: number }) {
  const [rows, setRows] = useState(() => Array.from({ length: count }, (_, index) => `Row ${index + 1}`));
  const move = (from: number, to: number) =>
    setRows(rows.toSpliced(from, 1).toSpliced(to, 0, ...rows.slice(from, from + 1)));
  return (
    <LazyList items={rows} keyOf={(row) => row} rowHeight={48} gap={8} onMove={move}>
      {(row, dragHandle) => (
        <Card sx={{ display: "flex", alignItems: "center", justifyContent: "space-between", pl: 2 }}>
          {row}
          {dragHandle}
        </Card>
      )}
    </LazyList>
  );
}

const turn = keyframes({ from: { rotate: "360deg" }, to: { rotate: "0deg" } });

function Example({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Section title={title}>
      <Stack direction="row" useFlexGap spacing={1.5} sx={{ flexWrap: "wrap", alignItems: "center", p: 2 }}>
        {children}
      </Stack>
    </Section>
  );
}

supportRemoteControl();
allowAmbientMotion(true);
const root = document.getElementById("root");
if (root) createRoot(root).render(<Gallery />);
