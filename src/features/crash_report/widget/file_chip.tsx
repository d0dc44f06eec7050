import FolderZipIcon from "@mui/icons-material/FolderZipOutlined";
import Chip from "@mui/material/Chip";

/** Names a file as the user will find it. */
export function FileChip({ path }: { path: string }) {
  return (
    <Chip
      dir="ltr"
      size="small"
      icon={<FolderZipIcon />}
      label={path.slice(path.lastIndexOf("/") + 1)}
      sx={{ maxWidth: "100%", fontFamily: "monospace" }}
    />
  );
}
