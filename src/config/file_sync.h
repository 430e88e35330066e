#pragma once
#include "engine/data/json.h"

enum class FileOperateType { Download, SkipDownload, Excel };

struct SyncFileItem {
    bool FoldOut = true, EnableSync = true;
    std::string Note, Url, LocalFilePath, UpdateTime;
    FileOperateType OperateType = FileOperateType::Download;

    MEMBERS(FoldOut, EnableSync, Note, Url, LocalFilePath, UpdateTime, OperateType);
};

/// The sheets that an editing tool fetches from elsewhere. The running game does not read it.
struct ComFileSyncTool {
    bool EnableSync = false;
    std::vector<SyncFileItem> FileItems;

    MEMBERS(EnableSync, FileItems);

    /// From "_GLD/_ComFileSyncTool.json"; null where there is no such list.
    static const ComFileSyncTool* Instance();
};
