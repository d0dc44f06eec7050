import BlockedIcon from "@mui/icons-material/CancelRounded";
import AvailableIcon from "@mui/icons-material/CheckCircleRounded";
import PartialIcon from "@mui/icons-material/ErrorRounded";
import UnknownIcon from "@mui/icons-material/HelpRounded";
import type SvgIcon from "@mui/material/SvgIcon";
import type { Translations } from "../../../core/localization/translations.ts";
import { color } from "../../../core/theme/css_colors.ts";
import { ServiceStatus } from "../../../korvanecore/generated/kcore/service_check_pb.ts";

export interface ServiceStatusLook {
  readonly text: string;
  readonly color: string;
  /** None while the service is being tested. */
  readonly Icon?: typeof SvgIcon;
}

export function serviceStatusLook({ dialogs }: Translations, status: ServiceStatus): ServiceStatusLook {
  const t = dialogs.serviceCheck.status;
  switch (status) {
    case ServiceStatus.AVAILABLE:
      return { text: t.available, color: color.success, Icon: AvailableIcon };
    case ServiceStatus.PARTIAL:
      return { text: t.partial, color: color.warning, Icon: PartialIcon };
    case ServiceStatus.BLOCKED:
      return { text: t.blocked, color: color.error, Icon: BlockedIcon };
    case ServiceStatus.UNKNOWN:
      return { text: t.unknown, color: color.onSurfaceVariant, Icon: UnknownIcon };
    case ServiceStatus.FAILED:
      return { text: t.failed, color: color.onSurfaceVariant, Icon: UnknownIcon };
    default:
      return { text: t.checking, color: color.onSurfaceVariant };
  }
}
