import UpIcon from "@mui/icons-material/ArrowUpwardRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import SearchOffIcon from "@mui/icons-material/SearchOffRounded";
import SearchIcon from "@mui/icons-material/SearchRounded";
import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import CircularProgress from "@mui/material/CircularProgress";
import Fab from "@mui/material/Fab";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { type ReactNode, type RefObject, use, useEffect, useRef, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { AppPackageInfo } from "../../../core/platform/device.ts";
import { chipStrip } from "../../../core/theme/chip_strip.ts";
import { EmptyState } from "../../../core/widget/empty_state.tsx";
import { PageBackContext, useBack } from "../../../core/widget/focus/back.ts";
import { SearchField } from "../../../core/widget/inputs/search_field.tsx";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import type { AppFilter } from "./use_app_filter.ts";

interface Props {
  title: string;
  filter: AppFilter;
  /** None while they are loaded. */
  apps: readonly AppPackageInfo[] | undefined;
  menu: ReactNode;
  /** More of them beside the filter's. */
  chips?: ReactNode;
  footer?: ReactNode;
  children: (app: AppPackageInfo) => ReactNode;
}

/** A page with hundreds of apps to select from, which can be searched. */
export function AppsPage({ title, filter, apps, menu, chips, footer, children }: Props) {
  const { common, dialogs, pages } = useTranslations();
  const { search } = dialogs.keepTags;
  const content = useRef<HTMLDivElement>(null);
  const isFarDown = useScrolledBy(300, content);
  const toTop = (behavior?: ScrollBehavior) => pageOf(content)?.scrollTo({ top: 0, behavior });

  const leavePage = use(PageBackContext);
  const [isSearching, setSearching] = useState(false);
  const seek = (query: string) => {
    filter.setQuery(query);
    toTop();
  };
  const leaveSearch = () => {
    seek("");
    setSearching(false);
  };
  useBack(leaveSearch, isSearching);
  return (
    <PageBackContext value={isSearching ? leaveSearch : leavePage}>
      <PageScaffold
        title={title}
        search={
          isSearching && (
            <SearchField icon={<SearchIcon />} hint={search} value={filter.query} onChange={seek} autoFocus />
          )
        }
        actions={
          !isSearching && (
            <>
              <Tooltip title={search}>
                <IconButton onClick={() => setSearching(true)}>
                  <SearchIcon />
                </IconButton>
              </Tooltip>
              {menu}
            </>
          )
        }
        footer={
          <>
            <Box sx={{ display: "grid", width: "fit-content", height: 72, mx: "auto", py: 2 }}>
              {isFarDown && (
                <Fab size="small" aria-label={title} onClick={() => toTop("smooth")}>
                  <UpIcon />
                </Fab>
              )}
            </Box>
            {footer}
          </>
        }
      >
        <Box ref={content} sx={chipStrip}>
          <Chip
            aria-pressed={filter.hidesSystemApps}
            variant={filter.hidesSystemApps ? "filled" : "outlined"}
            icon={filter.hidesSystemApps ? <CheckIcon /> : undefined}
            label={pages.settings.routing.appBasedRouting.hideSysApps}
            onClick={() => filter.setHidesSystemApps(!filter.hidesSystemApps)}
          />
          {chips}
        </Box>
        {apps?.length === 0 ? (
          <EmptyState icon={<SearchOffIcon />} title={common.empty} />
        ) : apps ? (
          <LazyList items={apps} keyOf={({ packageName }) => packageName} rowHeight={72} gap={2}>
            {children}
          </LazyList>
        ) : (
          <CircularProgress sx={{ m: "32px auto" }} />
        )}
      </PageScaffold>
    </PageBackContext>
  );
}

const pageOf = (content: RefObject<HTMLElement | null>) => content.current?.closest("main");

function useScrolledBy(pixels: number, content: RefObject<HTMLElement | null>): boolean {
  const [isScrolled, setScrolled] = useState(false);
  useEffect(() => {
    const page = pageOf(content);
    const look = () => setScrolled((page?.scrollTop ?? 0) > pixels);
    page?.addEventListener("scroll", look, { passive: true });
    return () => page?.removeEventListener("scroll", look);
  }, [content, pixels]);
  return isScrolled;
}
